using System.Diagnostics.CodeAnalysis;
using Engine.Maths;

namespace Foundation.Cameras;

/// <summary>The parameters of one shake.</summary>
public struct CameraShakeArgs(float strength, float duration, Curve? decayCurve = null)
{
    static readonly Curve s_exponentialDecayCurve = Curve.EaseInOut(0, 1, 1, 0);

    [Authored] public float Strength { get; set; } = strength;

    /// <summary>Seconds.</summary>
    [Authored] public float Duration { get; set; } = duration;

    /// <summary>Strength over the time that has passed, from 0 to 1. Shakers may have one for all shakes.</summary>
    [Authored, AllowNull] public Curve DecayCurve { readonly get => field ?? s_exponentialDecayCurve; set; } = decayCurve;
}
