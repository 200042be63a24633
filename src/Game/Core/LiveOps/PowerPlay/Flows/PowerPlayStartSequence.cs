namespace Core.LiveOps.PowerPlay;

/// <summary>Invites the player to today's race.</summary>
public sealed class PowerPlayStartSequence : AutoShowSequence<PowerPlayEventController>
{
    protected override FeatureScreen Screen => Hub.PowerPlayStartPopupUI;

    /// <summary>After a result the next day is offered at once, unless the player opened that result by hand.</summary>
    public static void TryEnqueueStartPopup()
    {
        Feature.Tick();
        if (Feature.NeedsResultPresentation || LiveOpsSessionPhase.TakePlayerResolve(PowerPlayEventController.QueueKey)) return;
        if (!LiveOpsSessionPhase.IsInitial && MenuFlows.CanRun<PowerPlayStartSequence>())
            MenuFlows.EnqueueFollowUp<PowerPlayStartSequence>();
    }

    protected override void ClearFinishedRound()
    {
        if (Feature.IsOldLoss && !LiveOpsSessionPhase.IsInitial && !Hub.PowerPlayUI.IsShown) Feature.AcknowledgeResolve();
    }

    protected override bool IsDue() => Feature.NeedsStartPopup;
}
