namespace Core.LiveOps.TroubleTrap;

/// <summary>Shows what came of the last level: a hop, the arrival or the fall.</summary>
public sealed class TroubleTrapResolveSequence : TroubleTrapOutcomeSequence, IMenuLoopUncounted
{
    protected override bool IsDue() => Feature.NeedsLevelResolve;
}
