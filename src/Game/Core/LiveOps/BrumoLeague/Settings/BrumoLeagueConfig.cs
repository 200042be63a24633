namespace Core.LiveOps.BrumoLeague;

/// <summary>The league's settings, read afresh each time. This file holds those that all tiers share.</summary>
public static partial class BrumoLeagueConfig
{
    static readonly int[] s_defaultMultipliers = [1, 3, 5];

    public static bool Enabled => BrumoLeagueFeature.Enabled;

    public static int UnlockAfterLevel => Doc?.UnlockAfterLevel ?? 300;

    public static int UnlockLevel => int.CreateSaturating(UnlockAfterLevel + 1L);

    public static bool AutoEnroll => Config.Get("brumo_league_auto_enroll", true);

    public static int PointsPerWin => Math.Max(0, Config.Get("brumo_league_points_per_win", 1));

    public static bool DifficultyMultiplierEnabled => Doc?.DifficultyMultiplierEnabled ?? true;

    /// <summary>A week with less time left isn't joined.</summary>
    public static int MinRemainingMinutes => Math.Max(0, Doc?.MinRemainingMinutes ?? 1440);

    public static long MinRemainingMs => MinRemainingMinutes * TimeSpan.MillisecondsPerMinute;

    public static int MaxInactivityDemotions => Math.Max(0, Doc?.MaxInactivityDemotions ?? 2);

    /// <summary>A result that waits so long is paid without being shown; 0 for never.</summary>
    public static int MaxPendingResultWeeks => Math.Max(0, Config.Get("brumo_league_max_pending_result_weeks", 1));

    public static int MaxCatchUpWeeks => Math.Clamp(Config.Get("brumo_league_max_catchup_weeks", 520), 1, 5200);

    public static int SimTickMinutes => ClampTick(Doc?.SimTickMinutes ?? 5);

    public static int MaxPoints => Math.Max(1, Config.Get("brumo_league_max_points", 1_000_000));

    public static bool ScreenOpenCountsAsActivity => Config.Get("brumo_league_screen_open_counts_as_activity", true);

    public static int StartDay => Doc?.StartDay ?? (int)DayOfWeek.Monday;

    public static int StartHour => Doc?.StartHour ?? 8;

    public static int StartMinute => Doc?.StartMinute ?? 0;

    public static int EndDay => Doc?.EndDay ?? (int)DayOfWeek.Monday;

    public static int EndHour => Doc?.EndHour ?? 8;

    public static int EndMinute => Doc?.EndMinute ?? 0;

    public static bool UseDebugDuration => Config.Get("brumo_league_debug_duration", false);

    public static int DebugDurationMinutes => Math.Max(1, Config.Get("brumo_league_debug_duration_minutes", 5));

    /// <summary>Changes whenever <see cref="GetSchedule"/> may give another schedule.</summary>
    public static (BrumoLeagueBundleDto? Doc, int DebugMinutes) ScheduleSource =>
        (Doc, UseDebugDuration ? DebugDurationMinutes : 0);

    static BrumoLeagueBundleDto? Doc => BrumoLeagueBundle.Doc;

    public static int ClampTick(int minutes) => Math.Clamp(minutes, 1, 60);

    public static List<int> GetDifficultyMultipliers() =>
        [.. s_defaultMultipliers.Select(static (fallback, index) => Doc?.DifficultyMultiplier(index) ?? fallback)];

    public static int PointsForWin(int difficulty) => PointsForWin(null, difficulty);

    /// <param name="snapshot">If null, the current settings are used.</param>
    public static int PointsForWin(BrumoLeagueScoringSnapshot? snapshot, int difficulty)
    {
        snapshot ??= CaptureScoringSnapshot();
        int points = Math.Max(0, snapshot.PointsPerWin);
        if (!snapshot.MultiplierEnabled) return points;

        var multipliers = snapshot.Multipliers.Count > 0 ? snapshot.Multipliers : GetDifficultyMultipliers();
        return int.CreateSaturating((long)points * Math.Max(0, multipliers[Math.Clamp(difficulty, 0, multipliers.Count - 1)]));
    }

    public static BrumoLeagueScoringSnapshot CaptureScoringSnapshot() => new()
    {
        PointsPerWin = PointsPerWin,
        MultiplierEnabled = DifficultyMultiplierEnabled,
        Multipliers = GetDifficultyMultipliers()
    };

    public static IProgressOfferSchedule GetSchedule() => UseDebugDuration
        ? new FixedPeriodSchedule(DebugDurationMinutes * TimeSpan.MillisecondsPerMinute, cooldownMs: 0)
        : new WeeklyWindowSchedule(
            (DayOfWeek)StartDay, new TimeSpan(StartHour, StartMinute, 0), (DayOfWeek)EndDay, new TimeSpan(EndHour, EndMinute, 0));
}
