namespace Core.LiveOps.DartNight;

/// <summary>Introduces a night that the player hasn't seen.</summary>
public sealed class DartNightAutoShowAtStartSequence : AutoShowSequence<DartNightService>
{
    protected override FeatureScreen Screen => Hub.DartNightStartPopup;

    /// <summary>
    /// After a night's results the next one is introduced at once, unless the player opened those results by hand.
    /// </summary>
    public static void TryEnqueueStartIntro()
    {
        if (!LiveOpsSessionPhase.TakePlayerResolve(nameof(DartNightService)))
            MenuFlows.EnqueueFollowUp<DartNightAutoShowAtStartSequence>();
    }

    protected override bool IsDue() => Feature.NeedsStartIntro && !Feature.ResultsClaimPending;
}
