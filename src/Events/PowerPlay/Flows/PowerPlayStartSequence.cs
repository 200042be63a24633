namespace Core.LiveOps.PowerPlay;

/// <summary>Invites the player to today's race.</summary>
public sealed class PowerPlayStartSequence : AutoShowSequence<PowerPlayEventController>
{
    protected override FeatureScreen Screen => Hub.PowerPlayStartPopupUI;

    /// <summary>After a result.</summary>
    public static void TryEnqueueStartPopup()
    {
        Feature.Tick();
        if (!Feature.NeedsResultPresentation) MenuFlows.InviteToNext<PowerPlayStartSequence>(PowerPlayEventController.QueueKey);
    }

    protected override bool IsDue() => Feature.NeedsStartPopup;
}
