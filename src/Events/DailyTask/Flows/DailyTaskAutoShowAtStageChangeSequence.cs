namespace Core.LiveOps.DailyTask;

/// <summary>Shows the tasks that a new day has opened.</summary>
public sealed class DailyTaskAutoShowAtStageChangeSequence : AutoShowSequence<DailyTaskService>
{
    protected override FeatureScreen Screen => Hub.DailyTaskUI;

    protected override bool IsDue() => Feature.NeedsStageChangeAutoShow && !Feature.NeedsStartIntro;

    protected override bool OnOpening()
    {
        Feature.MarkStageChangeAutoShowShown();
        Feature.SetNextOpenReason("stage_change");
        return true;
    }
}
