namespace Core.LiveOps.TowerTrap;

/// <summary>Invites the player once to each stage of a day, while there is still time for its wins.</summary>
public sealed class TowerTrapStartSequence : AutoShowSequence<TowerTrapEventController>
{
    /// <summary>Few levels take less.</summary>
    const long PerWinMs = TimeSpan.MillisecondsPerMinute;

    protected override FeatureScreen Screen => Hub.TowerTrapStartPopupUI;

    protected override bool IsDue() => Feature.NeedsStartIntro && Feature.RemainingMs >= Feature.RequiredWins * PerWinMs;
}
