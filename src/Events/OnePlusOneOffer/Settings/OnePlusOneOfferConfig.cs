namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The settings of the one-plus-one offer, each under a key of its own.</summary>
public static class OnePlusOneOfferConfig
{
    public const int SaleDayCount = 2;

    const long MinuteMs = TimeSpan.MillisecondsPerMinute, HourMs = TimeSpan.MillisecondsPerHour;

    static readonly DebugWindow s_debug = new("one_plus_one_offer");

    public static int UnlockLevel => Config.Get("one_plus_one_offer_unlock_level", 45);
    public static bool AutoStart => Config.Get("one_plus_one_offer_auto_start", true);
    public static int StartHour => Math.Clamp(Config.Get("one_plus_one_offer_start_hour", 0), 0, 23);
    public static int StartMinute => Math.Clamp(Config.Get("one_plus_one_offer_start_minute", 0), 0, 59);
    public static int WindowHours => Math.Clamp(Config.Get("one_plus_one_offer_window_hours", 24), 1, 168);
    public static bool UseLocalTime => Config.Get("one_plus_one_offer_use_local_time", false);
    public static int DurationHours => Math.Max(1, Config.Get("one_plus_one_offer_duration_hours", 3));
    public static int CooldownMinutes => Math.Max(0, Config.Get("one_plus_one_offer_cooldown_minutes", 180));
    public static int MaxCyclesPerWindow => Math.Max(1, Config.Get("one_plus_one_offer_max_cycles_per_window", 2));
    public static bool ReshowUnbought => Config.Get("one_plus_one_offer_reshow_unbought", false);
    public static int MinCycleMinutes => Math.Max(0, Config.Get("one_plus_one_offer_min_cycle_minutes", 15));
    public static int DebugWindowMinutes => Math.Max(1, Config.Get("one_plus_one_offer_debug_window_minutes", 10));
    public static int DebugGapMinutes => Math.Max(0, Config.Get("one_plus_one_offer_debug_gap_minutes", 2));

    public static OnePlusOneOfferWindowRules WindowRules => s_debug.UseDebugDuration
        ? new(s_debug.DebugDurationMinutes * MinuteMs, s_debug.DebugCooldownMinutes * MinuteMs, MaxCyclesPerWindow,
            ReshowUnbought, 30_000)
        : new(DurationHours * HourMs, CooldownMinutes * MinuteMs, MaxCyclesPerWindow, ReshowUnbought, MinCycleMinutes * MinuteMs);

    /// <summary>Null for a sale day that is switched off.</summary>
    public static DayOfWeek? GetDay(int variant)
    {
        int day = variant == 0 ? Config.Get("one_plus_one_offer_day_1", 1) : Config.Get("one_plus_one_offer_day_2", 4);
        return day is >= 0 and <= 6 ? (DayOfWeek)day : null;
    }

    public static OnePlusOneOfferSchedule GetSchedule() => s_debug.UseDebugDuration
        ? OnePlusOneOfferSchedule.DebugGrid(DebugWindowMinutes * MinuteMs, DebugGapMinutes * MinuteMs, SaleDayCount)
        : OnePlusOneOfferSchedule.Weekly([GetDay(0), GetDay(1)], new TimeSpan(StartHour, StartMinute, 0), WindowHours * HourMs,
            UseLocalTime);
}
