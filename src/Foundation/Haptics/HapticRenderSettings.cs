using Engine.Objects;

namespace Foundation.Haptics;

/// <summary>How strengths become the amplitudes of a motor.</summary>
public sealed class HapticRenderSettings
{
    /// <summary>Above 1, weak taps become weaker still.</summary>
    [Authored] public float AndroidIntensityExponent { get; set; } = 1.4f;
}
