namespace Core.LiveOps.DailyTask;

/// <summary>Introduces a week that the player hasn't seen.</summary>
public sealed class DailyTaskAutoShowAtStartSequence : AutoShowSequence<DailyTaskService>
{
    protected override FeatureScreen Screen => Hub.DailyTaskUI;

    protected override bool IsDue() => Feature.NeedsStartIntro;
}
