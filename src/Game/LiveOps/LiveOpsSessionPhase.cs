namespace Core.LiveOps;

/// <summary>
/// The session as features see it. Until its first level starts they open no new event by themselves, so that the popups of the
/// game's opening stay undisturbed.
/// </summary>
public static class LiveOpsSessionPhase
{
    /// <summary>The features whose last event the player has ended by hand.</summary>
    static readonly HashSet<string> s_playerResolves = new(StringComparer.Ordinal);

    /// <summary>Raised after every step of the phase, not only the first.</summary>
    public static event Action Exited
    {
        add => MainSequenceService.Instance.PhaseChanged += value;
        remove => MainSequenceService.Instance.PhaseChanged -= value;
    }

    public static bool IsInitial => MainSequenceService.Instance.IsInitialPhase;

    public static bool IsLaunchPass => MainSequenceService.Instance.IsLaunchPassActive;

    public static bool HoldsWindowStart(bool startsAtAppOpen) => IsInitial && !(startsAtAppOpen && IsLaunchPass);

    public static bool HoldsWindowStart(string featureKey) => IsInitial && !s_playerResolves.Contains(featureKey);

    /// <summary>The player has opened the results of an ended event, so the next may begin at once.</summary>
    public static void MarkPlayerResolve(string? featureKey)
    {
        if (!string.IsNullOrEmpty(featureKey)) s_playerResolves.Add(featureKey);
    }

    /// <summary>The player has asked for the results that are about to be shown.</summary>
    public static bool IsPlayerResolve(string featureKey) => s_playerResolves.Contains(featureKey);

    /// <summary>True once after <see cref="MarkPlayerResolve"/>: the next event's intro doesn't open by itself.</summary>
    public static bool TakePlayerResolve(string? featureKey) => featureKey != null && s_playerResolves.Remove(featureKey);

    public static void ClearPlayerResolves() => s_playerResolves.Clear();
}
