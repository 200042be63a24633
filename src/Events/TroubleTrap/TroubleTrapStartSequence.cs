namespace Core.LiveOps.TroubleTrap;

/// <summary>Invites the player once to each window.</summary>
public sealed class TroubleTrapStartSequence : AutoShowSequence<TroubleTrapEventController>
{
    protected override FeatureScreen Screen => Hub.TroubleTrapStartPopup;

    protected override bool IsDue() => !Feature.NeedsResolve && Feature.NeedsStartIntro;

    protected override void OnOpened() => Feature.AcknowledgeStart();
}
