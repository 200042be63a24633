using System.Text.Json.Serialization;

namespace Core.LiveOps.Journey;

/// <summary>Cache of the remote document: it stays the same object for as long as its text does.</summary>
public static class JourneyBundle
{
    public const string Key = "journey_config";

    static readonly LiveOpsDocument<JourneyBundleDto> s_document = new(Key, JourneyService.LogTag);

    public static JourneyBundleDto? Doc => s_document.Doc;

    public static JourneyBundleDto? Parse(string? raw) => s_document.Parse(raw);

    public static JourneyBundleDto? ParseLenient(string json) => LiveOpsDocument<JourneyBundleDto>.ParseLenient(json);

    public static void ClearCache() => s_document.ClearCache();
}

/// <summary>The remote document of the journey. What it leaves unset comes from <see cref="JourneyConfig"/>.</summary>
public sealed class JourneyBundleDto
{
    [JsonPropertyName("journey_content_version"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? ContentVersion { get; set; }

    [JsonPropertyName("journey_feature_unlock_level"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? FeatureUnlockLevel { get; set; }

    [JsonPropertyName("journey_silent_claim_max_level"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? SilentClaimMaxLevel { get; set; }

    [JsonPropertyName("journey_meta_prefetch_lead_levels"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? MetaPrefetchLeadLevels { get; set; }

    /// <summary>From the bottom of the ladder up.</summary>
    [JsonPropertyName("journey_milestones"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public List<JourneyMilestoneDto?>? Milestones { get; set; }
}
