namespace Core.LiveOps.DailyTask;

/// <summary>Shows the list of a week that is over; the screen leads on to its rewards.</summary>
public sealed class DailyTaskResolveSequence : AutoShowSequence<DailyTaskService>
{
    protected override FeatureScreen Screen => Hub.DailyTaskUI;

    protected override bool IsDue() => !LiveOpsSessionPhase.IsInitial && Feature.HasUnseenResults && !Feature.HasEmptyResult;
}
