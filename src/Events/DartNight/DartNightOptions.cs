using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.Shop.Data;

namespace Core.Options;

/// <summary>The standing of the darts, and the player's score.</summary>
sealed class DartNightOptions : DebugOptions
{
    const string DartNight = "Dart Night";

    /// <summary>Counts only in a night that runs and was joined.</summary>
    [Option(DartNight, "Darts", Sort = -9, Min = 0, Max = 99999)]
    public int Dart_Night_Darts
    {
        get => DartNightService.Instance.PlayerScore;
        set
        {
            int delta = value - Dart_Night_Darts;
            if (delta > 0) EconomyService.Instance.Grant(GameResourceType.DartToken, delta, AdminTransaction);
            else if (delta < 0) EconomyService.Instance.TrySpend(GameResourceType.DartToken, -delta, AdminTransaction);
        }
    }

    [Option(DartNight, "Darts +10", Sort = -8)] public void Dart_Night_Add_10() => Dart_Night_Darts += 10;

    [Option(DartNight, "Darts +100", Sort = -7)] public void Dart_Night_Add_100() => Dart_Night_Darts += 100;

    [Option(DartNight, "Join Event", Sort = -6)]
    public void Dart_Night_Join() => DartNightService.Instance.Join("manual");

    [Option(DartNight)]
    static IEnumerable<OptionRow> DartNightRows() => new LiveOpsRows<DartNightService>("Dart_Night")
    {
        Live = DescribeDartNight,
        HasResults = static darts => darts.HasUnseenResults,
        Reset = static darts => darts.DebugResetEvent(),
        EndNow = static darts => darts.DebugEndEventNow(),
        Window = DartNightConfig.DebugWindow,
        WindowNames = ("Debug_Event_Window", "Debug_Window_Minutes"),
        Settings = static () => DartNightConfig.Settings,
        Reload = DartNightBundle.ClearCache,
        RunningVersion = static darts => darts.HasActiveEvent ? darts.ContentVersion : null,
    }.Build();

    static string DescribeDartNight(DartNightService darts)
    {
        string standing = darts.Joined
            ? $"{darts.PlayerScore}/{darts.MaxProgress} darts, rank {darts.GetPlayerRank()}, "
                + $"streak {darts.StreakWins} (x{darts.CurrentMultiplier})"
            : "not joined";
        return $"{standing}, {HoursAndMinutes(darts.RemainingMs)} left";
    }
}
