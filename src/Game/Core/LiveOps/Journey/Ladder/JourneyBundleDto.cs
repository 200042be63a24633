using System.Text.Json.Serialization;

namespace Core.LiveOps.Journey;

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
