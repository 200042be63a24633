namespace Core.LiveOps.PowerPlay;

/// <summary>Shows the final board of a session that has ended.</summary>
public sealed class PowerPlayResolveSequence : AutoShowSequence<PowerPlayEventController>
{
    protected override FeatureScreen Screen => Hub.PowerPlayUI;

    protected override bool IsDue() =>
        Feature.IsUnlocked && Feature.NeedsResolve && !Feature.IsResolveInterrupted && !Feature.HasEmptyResult;

    protected override void OnOpened() => Feature.IsPresenting = true;

    protected override void OnClosed() => Feature.IsPresenting = false;
}
