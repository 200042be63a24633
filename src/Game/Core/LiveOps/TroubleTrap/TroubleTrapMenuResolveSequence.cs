namespace Core.LiveOps.TroubleTrap;

/// <summary>Shows a run that ended with its window.</summary>
public sealed class TroubleTrapMenuResolveSequence : TroubleTrapOutcomeSequence
{
    protected override bool IsDue() => Feature.NeedsTimeoutResolve;
}
