namespace Core.LiveOps.TowerTrap;

/// <summary>Invites the player once to each stage of a day, while there is still time for its wins.</summary>
public sealed class TowerTrapStartSequence : AutoShowSequence<TowerTrapEventController>
{
    /// <summary>Few levels take less.</summary>
    const long PerWinMs = TimeSpan.MillisecondsPerMinute;

    protected override FeatureScreen Screen => Hub.TowerTrapStartPopupUI;

    /// <summary>
    /// A run that ended with its day has won nothing. The button shows its fall until the next invitation, which tells how far it
    /// came.
    /// </summary>
    protected override void ClearFinishedRound()
    {
        if (Feature.NeedsTimeoutResolve && !LiveOpsSessionPhase.IsInitial && !Hub.TowerTrapUI.IsShown) Feature.SettleRun();
    }

    protected override bool IsDue() => Feature.NeedsStartIntro && Feature.RemainingMs >= Feature.RequiredWins * PerWinMs;
}
