namespace Core.LiveOps.TroubleTrap;

/// <summary>Shows a run that ended with its window, if the player asks for it.</summary>
public sealed class TroubleTrapMenuResolveSequence : TroubleTrapOutcomeSequence
{
    protected override bool IsDue() => Feature.NeedsTimeoutResolve;
}
