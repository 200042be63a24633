namespace Core.LiveOps.BrumoLeague;

/// <summary>What the player is shown next of a week's result.</summary>
public enum BrumoLeagueResultStage
{
    None = 0,

    /// <summary>The final table.</summary>
    EventScreen = 1,

    /// <summary>The prize on its own, when missed weeks have undone a promotion.</summary>
    RewardsPopup = 2,

    FinishPopup = 3,
    NewLeagueScreen = 4,
}
