namespace Core.LiveOps.ProgressOffer;

/// <summary>The offer opens by itself at most once a calendar day, and never sooner than its cooldown.</summary>
public static class ProgressOfferReshowRules
{
    public static bool IsDue(long nowMs, long lastAutoShowMs, long cooldownMs, TimeZoneInfo? timeZone)
    {
        if (lastAutoShowMs <= 0) return true;
        if (nowMs >= lastAutoShowMs && nowMs - lastAutoShowMs < cooldownMs) return false;
        return LocalDate(nowMs, timeZone) != LocalDate(lastAutoShowMs, timeZone);
    }

    public static DateTime LocalDate(long unixMs, TimeZoneInfo? timeZone) =>
        TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(unixMs), timeZone ?? TimeZoneInfo.Utc).Date;
}
