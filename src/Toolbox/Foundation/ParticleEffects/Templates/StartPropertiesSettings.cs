using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>The initial values of particles. Curves run over one play or loop of the effect.</summary>
public sealed class StartPropertiesSettings
{
    /// <summary>Seconds, for whoever starts the effect; a player itself doesn't wait.</summary>
    [Authored] public MinMaxCurve StartDelay { get; set; } = 0;

    /// <summary>Seconds.</summary>
    [Authored] public MinMaxCurve StartLifetime { get; set; } = 1;

    [Authored] public MinMaxCurve StartSpeed { get; set; } = 5;

    [Authored] public MinMaxCurve StartSize { get; set; } = 1;

    /// <summary>In degrees.</summary>
    [Authored] public MinMaxCurve StartRotation { get; set; } = 0;

    [Authored] public MinMaxGradient StartColor { get; set; } = Color.White;

    /// <summary>The same for all that live at a time, in units a second squared.</summary>
    [Authored] public MinMaxCurve Gravity { get; set; } = 0;
}
