namespace Core.LiveOps.TowerTrap;

/// <summary>Shows a run that ended with its day, if the player asks for it.</summary>
public sealed class TowerTrapMenuResolveSequence : TowerTrapOutcomeSequence
{
    protected override bool IsDue() => Feature.NeedsTimeoutResolve;
}
