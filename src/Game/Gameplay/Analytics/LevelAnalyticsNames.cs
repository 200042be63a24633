namespace Core.Gameplay;

/// <summary>The names under which level analytics reports its values.</summary>
public static class LevelAnalyticsNames
{
    public static string Reason(LevelEndReason reason) => reason switch
    {
        LevelEndReason.Success => "success",
        LevelEndReason.OutOfMoves => "out_of_moves",
        LevelEndReason.Quit => "quit",
        _ => TalvenAnalytics.NULL_STR,
    };

    public static string Phase(LevelPhase phase) => phase switch
    {
        LevelPhase.Preview => "preview",
        LevelPhase.Transition => "transition",
        LevelPhase.Gameplay => "gameplay",
        LevelPhase.Recovery => "recovery",
        _ => "setup",
    };

    public static string PreviewAtStop(StagePreviewStatus status) => status switch
    {
        StagePreviewStatus.Running => "interrupted",
        StagePreviewStatus.Completed => "completed",
        _ => "not_shown",
    };

    public static string Surface(PlayOnSurface surface) => surface == PlayOnSurface.EventWarning ? "event_warning" : "add_moves";

    public static string Decision(PlayOnDecision decision) => decision switch
    {
        PlayOnDecision.ContinueCoins => "continue_coins",
        PlayOnDecision.ContinueRewarded => "continue_rewarded",
        PlayOnDecision.ContinueIap => "continue_iap",
        PlayOnDecision.ToShop => "to_shop",
        _ => "decline",
    };

    public static string Payment(PlayOnPayment payment) => payment switch
    {
        PlayOnPayment.Ad => "ad",
        PlayOnPayment.Iap => "iap",
        _ => "coins",
    };
}

/// <summary>What the player is doing in a level.</summary>
public enum LevelPhase
{
    Setup = 0,
    Preview = 1,
    Transition = 2,
    Gameplay = 3,
    Recovery = 4,
}
