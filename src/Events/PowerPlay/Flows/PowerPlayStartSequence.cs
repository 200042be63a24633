namespace Core.LiveOps.PowerPlay;

/// <summary>Invites the player to today's race.</summary>
public sealed class PowerPlayStartSequence : AutoShowSequence<PowerPlayEventController>
{
    protected override FeatureScreen Screen => Hub.PowerPlayStartPopupUI;

    /// <summary>After a result.</summary>
    public static void TryEnqueueStartPopup()
    {
        Feature.Tick();
        if (!Feature.NeedsResultPresentation) InviteToNext<PowerPlayStartSequence>();
    }

    protected override bool IsDue() => Feature.NeedsStartPopup;
}
