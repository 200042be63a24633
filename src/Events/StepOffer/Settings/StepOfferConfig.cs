using System.Text.Json.Serialization;
using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.StepOffer;

/// <summary>The step offer's settings as they are now, its switches and its schedules.</summary>
public static class StepOfferConfig
{
    public const string DebugVariantKey = "step_offer_debug_variant", AdLadderVersionKey = "step_offer_ad_ladder_version";

    static readonly LiveOpsSettingsCache<StepOfferBundleDto, StepOfferSettings> s_cache =
        new(StepOfferBundle.Document, static (remote, local) => StepOfferSettings.Resolve(remote, local, IsKnownStepProduct));

    public static Func<StepOfferBundleDto>? LocalDocumentSource { get; set; }

    public static DebugWindow DebugWindow { get; } = new("step_offer");

    public static StepOfferSettings Settings => s_cache.Get(LocalDocumentSource?.Invoke());

    public static bool Enabled => StepOfferFeature.Enabled;

    /// <summary>Counts the ladders of videos from 1; anything lower means the classic variant.</summary>
    public static int AdLadderVersion => Math.Max(-1, Config.Get(AdLadderVersionKey, -1));

    public static bool AdVariantEnabled => AdLadderVersion > 0;

    /// <summary>The ladder of videos isn't limited to an audience.</summary>
    public static bool AdAudienceGate => false;

    /// <summary>Negative unless a tester forces a variant.</summary>
    public static int DebugVariant => Config.Get(DebugVariantKey, -1);

    public static IProgressOfferSchedule GetSchedule()
    {
        if (DebugWindow.UseDebugDuration) return GetDebugSchedule();
        var settings = Settings;
        return new WeeklyWindowSchedule(settings.StartDay, new TimeSpan(settings.StartHour, settings.StartMinute, 0),
            settings.EndDay, new TimeSpan(settings.EndHour, settings.EndMinute, 0));
    }

    public static IProgressOfferSchedule GetAdSchedule() =>
        DebugWindow.UseDebugDuration ? GetDebugSchedule() : FixedPeriodSchedule.LocalDays;

    public static IProgressOfferSchedule GetDebugSchedule() => new FixedPeriodSchedule(
        DebugWindow.DebugDurationMinutes * TimeSpan.MillisecondsPerMinute,
        DebugWindow.DebugCooldownMinutes * TimeSpan.MillisecondsPerMinute);

    public static ShopManifestEntry? FindStepManifestEntry(string? productId) => string.IsNullOrEmpty(productId)
        ? null : ShopProductRegistrar.Rows.Find(row => row.IsStepOffer && row.ProductId == productId);

    public static bool IsKnownStepProduct(string? productId) => FindStepManifestEntry(productId) != null;
}

/// <summary>The step offer's remote document.</summary>
public static class StepOfferBundle
{
    public static LiveOpsDocument<StepOfferBundleDto> Document { get; } = new("step_offer_config", StepOfferService.LogTag);

    public static StepOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}

/// <summary>The step offer's document. What is absent comes from the next source. Days count from Sunday, times are UTC.</summary>
public sealed class StepOfferBundleDto
{
    [JsonPropertyName("step_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("step_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("step_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("step_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("step_offer_ad_intro_enabled")] public bool? AdIntroEnabled { get; set; }
    [JsonPropertyName("step_offer_start_day")] public int? StartDay { get; set; }
    [JsonPropertyName("step_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("step_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("step_offer_end_day")] public int? EndDay { get; set; }
    [JsonPropertyName("step_offer_end_hour")] public int? EndHour { get; set; }
    [JsonPropertyName("step_offer_end_minute")] public int? EndMinute { get; set; }
    [JsonPropertyName("step_offer_steps")] public List<StepOfferStepDto?>? Steps { get; set; }
    [JsonPropertyName("step_offer_ad_ladders")] public List<List<StepOfferStepDto?>?>? AdLadders { get; set; }
}
