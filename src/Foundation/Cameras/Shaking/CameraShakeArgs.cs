using Engine.Maths;
using Engine.Objects;

namespace Foundation.Cameras;

/// <summary>One shake as it is asked for.</summary>
public struct CameraShakeArgs(float strength, float duration)
{
    [Authored] public float Strength { get; set; } = strength;

    /// <summary>Seconds.</summary>
    [Authored] public float Duration { get; set; } = duration;
}
