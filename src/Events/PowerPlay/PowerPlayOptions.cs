using Core.LiveOps;
using Core.LiveOps.PowerPlay;

namespace Core.Options;

/// <summary>The running race, and the player's score in it.</summary>
sealed class PowerPlayOptions : DebugOptions
{
    const string PowerPlay = "Varir Izov";

    [Option(PowerPlay, "Session", Sort = 1)]
    public string Power_Play_Session =>
        Race.IsSessionExpired ? "expired (settle pending)"
        : !Race.IsSessionLive ? "no live session"
        : $"LIVE — rank {Race.PlayerRank}, {Race.SessionRemainingMs / 60_000}m {Race.SessionRemainingMs / 1000 % 60}s left";

    [Option(PowerPlay, "Score", Sort = 2, Min = 0, Max = 99999)]
    public int Power_Play_Score
    {
        get => Race.SessionScore;
        set
        {
            if (value != Race.SessionScore) Race.DebugAdjustScore(value - Race.SessionScore);
        }
    }

    static PowerPlayEventController Race => PowerPlayEventController.Instance;

    [Option(PowerPlay, "Score +10", Sort = 3)] public void Power_Play_Add_10() => Power_Play_Score += 10;
    [Option(PowerPlay, "Score -10", Sort = 4)] public void Power_Play_Remove_10() => Power_Play_Score -= 10;

    [Option(PowerPlay)]
    static IEnumerable<OptionRow> PowerPlayRows() => new LiveOpsRows<PowerPlayEventController>("Power_Play")
    {
        Settings = static () => Race.Settings,
        Reload = PowerPlayBundle.ClearCache,
        RunningVersion = static race => race.ContentVersion,
    }.Build();
}
