namespace Core.LiveOps.DartNight;

/// <summary>Shows the final ranking of a night that is over; the screen leads on to its rewards.</summary>
public sealed class DartNightAutoCollectSequence : AutoShowSequence<DartNightService>
{
    protected override FeatureScreen Screen => Hub.DartNightUI;

    protected override bool IsDue() => Feature.HasUnseenResults && !Feature.HasEmptyResult && !Feature.ResultsClaimPending;
}
