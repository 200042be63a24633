namespace Core.LiveOps.DailyTask;

/// <summary>Introduces a week that the player hasn't seen.</summary>
public sealed class DailyTaskAutoShowAtStartSequence : AutoShowSequence<DailyTaskService>
{
    protected override FeatureScreen Screen => Hub.DailyTaskUI;

    /// <summary>After a week's result the next one is introduced at once, unless the player opened that result by hand.</summary>
    public static void TryEnqueueStartIntro()
    {
        if (!LiveOpsSessionPhase.TakePlayerResolve(nameof(DailyTaskService)))
            MenuFlows.EnqueueFollowUp<DailyTaskAutoShowAtStartSequence>();
    }

    protected override bool IsDue() => Feature.NeedsStartIntro;
}
