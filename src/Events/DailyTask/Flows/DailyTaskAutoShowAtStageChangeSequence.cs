namespace Core.LiveOps.DailyTask;

/// <summary>Shows the tasks that a new day has opened.</summary>
public sealed class DailyTaskAutoShowAtStageChangeSequence : AutoShowSequence<DailyTaskService>
{
    protected override FeatureScreen Screen => Hub.DailyTaskUI;

    /// <summary>A day's first visit asks for it too, although the player may have seen those tasks the evening before.</summary>
    protected override bool IsDue() =>
        Feature.NeedsStageChangeAutoShow && Feature.PendingUnlockAnimationStage >= 0 && !Feature.NeedsStartIntro;

    protected override bool OnOpening()
    {
        Feature.MarkStageChangeAutoShowShown();
        Feature.SetNextOpenReason("stage_change");
        return true;
    }
}
