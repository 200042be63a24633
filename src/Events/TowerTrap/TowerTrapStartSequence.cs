namespace Core.LiveOps.TowerTrap;

/// <summary>Invites the player once to each stage of a day.</summary>
public sealed class TowerTrapStartSequence : AutoShowSequence<TowerTrapEventController>
{
    protected override FeatureScreen Screen => Hub.TowerTrapStartPopupUI;

    protected override bool IsDue() => Feature.NeedsStartIntro;
}
