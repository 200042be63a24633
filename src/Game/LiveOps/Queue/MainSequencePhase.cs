namespace Core.LiveOps;

/// <summary>How far the session is; it decides which flows a return to the menu offers.</summary>
public enum MainSequencePhase
{
    /// <summary>Until the first level starts.</summary>
    Initial,

    FirstLevel,

    /// <summary>Back from the first level.</summary>
    Cleanup,

    /// <summary>A return that runs the menu loop. From here on it alternates with <see cref="Bypass"/>.</summary>
    Active,

    /// <summary>A return without the few flows that are offered only on every other one.</summary>
    Bypass,
}
