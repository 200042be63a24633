namespace Core.Boosters;

/// <summary>When the toys that the wand chose light up and go out. Times are seconds.</summary>
public sealed class FairyDustGlowSettings
{
    /// <summary>Delay between rows lighting up, when no trails light them.</summary>
    [Authored] public float RowStagger { get; set; } = 0.18f;

    /// <summary>Toys whose tops lie this close form a row.</summary>
    [Authored] public float RowTolerance { get; set; } = 0.3f;

    [Authored] public float FadeInSeconds { get; set; } = 0.25f;

    /// <summary>From the start of the lift until the glow goes out; negative for never.</summary>
    [Authored] public float ReleaseAfterLiftSeconds { get; set; } = 0.45f;

    /// <summary>Delay between rows going out.</summary>
    [Authored] public float ReleaseStagger { get; set; } = 0.04f;

    [Authored] public float FadeOutSeconds { get; set; } = 0.25f;

    [Authored] public float PulseAmount { get; set; } = 0.1f;

    /// <summary>In radians a second.</summary>
    [Authored] public float PulseSpeed { get; set; } = 7;
}
