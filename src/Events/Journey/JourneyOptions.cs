/*
 * Shows in the debug options which ladder the journey runs on, and lets a tester reload its config
 * or skip the screen's animations.
 */
using Core.LiveOps.Journey;

namespace Core.Options;

/// <summary>The journey's ladder and screen.</summary>
sealed class JourneyOptions : DebugOptions
{
    const string JourneyCategory = "Journey";

    [Option(JourneyCategory, "Skip Animations")]
    public bool Journey_Skip_Animations
    {
        get => JourneyScreen.DebugSkipAnimations;
        set => JourneyScreen.DebugSkipAnimations = value;
    }

    [Option(JourneyCategory, "Reload Config")]
    public void Journey_Reload_Config()
    {
        // The cache goes first, because RefreshLadder compares the bundle's document with the one
        // the ladder was resolved from and keeps the ladder if they are equal.
        JourneyBundle.ClearCache();
        // While the ladder is held this changes nothing, so the reload has to be repeated after
        // the release.
        JourneyService.Instance.RefreshLadder();
    }

    [Option(JourneyCategory, "Config Source")]
    public string Journey_Config_Source => JourneyDebugLadder switch
    {
        null or { Source: JourneyLadder.LadderSource.None } => "-",
        { WasRemoteRejected: true } ladder => $"{ladder.Source} (remote rejected)",
        var ladder => $"{ladder.Source}",
    };

    [Option(JourneyCategory, "LiveOps Id")]
    public string Journey_Liveops_Id => JourneyService.Instance.LiveOpsId;

    [Option(JourneyCategory, "Milestone Count")]
    public int Journey_Milestone_Count => JourneyDebugLadder?.MilestoneCount ?? 0;

    [Option(JourneyCategory, "Feature Unlock Level")]
    public int Journey_Feature_Unlock_Level => JourneyDebugLadder?.FeatureUnlockLevel ?? 0;

    [Option(JourneyCategory, "Ladder Fingerprint")]
    public string Journey_Ladder_Fingerprint =>
        JourneyDebugLadder?.Fingerprint is { Length: > 0 } fingerprint ? fingerprint : "-";

    /// <summary>
    /// Reading this isn't passive: the service resolves and adopts a ladder if it has none yet.
    /// </summary>
    static JourneyLadder? JourneyDebugLadder => JourneyService.Instance.Ladder;
}
