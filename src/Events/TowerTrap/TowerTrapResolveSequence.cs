namespace Core.LiveOps.TowerTrap;

/// <summary>Shows what came of the last levels: the climb, the top or the fall.</summary>
public sealed class TowerTrapResolveSequence : TowerTrapOutcomeSequence, IMenuLoopUncounted
{
    protected override bool IsDue() => Feature.NeedsLevelResolve;
}
