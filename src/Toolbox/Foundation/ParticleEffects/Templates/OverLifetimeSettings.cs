using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>How particles change from their birth to their death.</summary>
public sealed class OverLifetimeSettings
{
    /// <summary>Multiplied with the colour at birth.</summary>
    [Authored] public MinMaxGradient ColorOverLifetime { get; set; } = Color.White;

    /// <summary>Applied to the size at birth.</summary>
    [Authored] public MinMaxCurve SizeOverLifetime { get; set; } = 1;

    /// <summary>Degrees a second.</summary>
    [Authored] public MinMaxCurve AngularVelocity { get; set; } = 0;
}
