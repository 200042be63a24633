namespace Core.LiveOps.DartNight;

/// <summary>Introduces a night that the player hasn't seen.</summary>
public sealed class DartNightAutoShowAtStartSequence : AutoShowSequence<DartNightService>
{
    protected override FeatureScreen Screen => Hub.DartNightStartPopup;

    protected override bool IsDue() => Feature.NeedsStartIntro && !Feature.ResultsClaimPending;
}
