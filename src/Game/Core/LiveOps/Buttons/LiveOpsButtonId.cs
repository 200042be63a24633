namespace Core.LiveOps;

/// <summary>The features that have a button in one of the menu's columns.</summary>
public enum LiveOpsButtonId
{
    RemoveAds = 0,
    DailyReward = 1,
    WelcomeOffer = 2,
    ProgressOffer = 3,
    DorvoChoiceOffer = 4,
    DynamicDorvoChoiceOffer = 5,
    PushTheTempo = 6,
    StepOffer = 7,
    WatchAndWinOffer = 8,
    OnePlusOneOffer = 9,
    InviteFriends = 10,
    DailyTask = 11,
    RoadRunner = 12,
    BrumoLeague = 13,
    DartNight = 14,
    TroubleTrap = 15,
    PowerPlay = 16,
    TowerTrap = 17,
}
