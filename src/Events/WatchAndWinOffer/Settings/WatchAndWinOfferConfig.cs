using System.Text.Json.Serialization;
using Core.Shop.Data;
using static Core.LiveOps.WatchAndWinOffer.WatchAndWinOfferService;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>
/// The video ladder's settings: the remote document over the tuning asset over the built-in values, key by key.
/// </summary>
public static class WatchAndWinOfferConfig
{
    public const int DefaultUnlockLevel = 10, MinutesPerDay = (int)TimeSpan.MinutesPerDay;

    /// <summary>How many steps the screen has room for.</summary>
    const int ShownSteps = 3;

    static readonly WatchAndWinOfferStepDto[] s_defaultSteps = [Coins(ads: 1, 100), Coins(ads: 2, 200), Coins(ads: 3, 500)];

    public static WatchAndWinOfferTuningConfig? Tuning { get; set; }

    public static bool Enabled => WatchAndWinOfferFeature.Enabled;

    public static int ConfigVersion => Doc?.Version ?? 1;

    public static int UnlockLevel => Math.Max(1, Doc?.UnlockLevel ?? Local?.UnlockLevel ?? DefaultUnlockLevel);

    public static int StartHour => Math.Clamp(Doc?.StartHour ?? Local?.StartHour ?? 0, 0, 23);

    public static int StartMinute => Math.Clamp(Doc?.StartMinute ?? Local?.StartMinute ?? 0, 0, 59);

    public static int DurationMinutes =>
        Math.Clamp(Doc?.DurationMinutes ?? Local?.DurationMinutes ?? MinutesPerDay, 1, MinutesPerDay);

    public static long DurationMs => DurationMinutes * TimeSpan.MillisecondsPerMinute;

    public static long StartOffsetMs => StartHour * TimeSpan.MillisecondsPerHour + StartMinute * TimeSpan.MillisecondsPerMinute;

    /// <summary>A ladder that can't run isn't replaced by another: no day starts until it is corrected.</summary>
    public static bool HasRunnableLadder => IsRunnableLadder(GetSteps());

    static WatchAndWinOfferBundleDto? Doc => WatchAndWinOfferBundle.Doc;

    static WatchAndWinOfferBundleDto? Local => Tuning != null ? Tuning.Document : null;

    /// <summary>The list is shared: copy it before keeping it.</summary>
    public static IReadOnlyList<WatchAndWinOfferStepDto?> GetSteps() =>
        Doc?.Steps is { Count: > 0 } remote ? remote : Local?.Steps is { Count: > 0 } local ? local : s_defaultSteps;

    public static bool IsRunnableLadder(IReadOnlyList<WatchAndWinOfferStepDto?> steps)
    {
        for (int i = 0; i < steps.Count; i++)
        {
            if (steps[i] is not { IsValid: true } step || (i > 0 && step.AdsRequired <= steps[i - 1]!.AdsRequired)) return false;
        }

        return steps.Count > 0;
    }

    public static IProgressOfferSchedule GetSchedule() =>
        new FixedPeriodSchedule(DurationMs, TimeSpan.MillisecondsPerDay - DurationMs, StartOffsetMs);

    /// <summary>Warns of whatever keeps the offer from running all day.</summary>
    public static void Validate()
    {
        if (Doc == null && Local == null)
        {
            Log.Warning($"{LogTag} No remote document (watch_and_win_offer_config) and no tuning asset on the service — "
                + "the baked placeholder ladder runs.");
        }

        if (GetSteps().Count is > ShownSteps and var count)
            Log.Warning($"{LogTag} the ladder has {count} steps, of which the screen shows {ShownSteps}.");
        int previousAds = 0;
        foreach (var (index, step) in GetSteps().Index())
        {
            string label = $"{LogTag} step [{index + 1}]";
            if (step == null)
            {
                Log.Warning($"{label}: missing — the offer never rolls.");
                return;
            }

            if (step.AdsRequired < 1)
                Log.Warning($"{label}: needs {step.AdsRequired} ads — must be 1 or more, so the offer never rolls.");
            else if (step.AdsRequired <= previousAds)
            {
                Log.Warning($"{label}: needs {step.AdsRequired} ads, not more than step [{index}]'s {previousAds} — "
                    + "the ladder must be strictly increasing, so the offer never rolls.");
            }

            if (!step.HasValidReward) Log.Warning($"{label}: no valid reward — the offer never rolls.");
            previousAds = step.AdsRequired;
        }

        if (DurationMinutes == MinutesPerDay) return;
        Log.Warning(
            $"{LogTag} the daily window is {DurationMinutes} min, so the offer is OFF for {MinutesPerDay - DurationMinutes} min "
            + "of every day. Publish 1440 for a back-to-back daily reset.");
    }

    static WatchAndWinOfferStepDto Coins(int ads, long amount) =>
        new() { AdsRequired = ads, Rewards = [new(GameResourceType.Coin, amount)] };
}

/// <summary>The video ladder's remote document.</summary>
public static class WatchAndWinOfferBundle
{
    static readonly LiveOpsDocument<WatchAndWinOfferBundleDto> s_document =
        new("watch_and_win_offer_config", WatchAndWinOfferService.LogTag);

    public static WatchAndWinOfferBundleDto? Doc => s_document.Doc;

    public static void ClearCache() => s_document.ClearCache();
}

/// <summary>The video ladder's document. What is absent comes from the next source. Times are UTC.</summary>
public sealed class WatchAndWinOfferBundleDto
{
    /// <summary>The switch of older clients; this one has <see cref="WatchAndWinOfferFeature"/>.</summary>
    [JsonPropertyName("watch_and_win_offer_enabled")] public bool? Enabled { get; set; }

    [JsonPropertyName("watch_and_win_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("watch_and_win_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("watch_and_win_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("watch_and_win_offer_duration_minutes")] public int? DurationMinutes { get; set; }
    [JsonPropertyName("watch_and_win_offer_version")] public int? Version { get; set; }
    [JsonPropertyName("watch_and_win_offer_steps")] public List<WatchAndWinOfferStepDto?>? Steps { get; set; }
}
