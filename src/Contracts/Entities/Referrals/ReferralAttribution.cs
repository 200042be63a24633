using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Referrals;

/// <summary>Ties an invited player to the one who invited them.</summary>
[MessagePackObject]
public sealed class ReferralAttribution
{
    /// <summary>Blank if there is no such tie.</summary>
    [Key(0), JsonPropertyName("id")] public string Id { get; set; } = "";

    [Key(1), JsonPropertyName("referrer_player_id")] public string ReferrerPlayerId { get; set; } = "";

    [Key(2), JsonPropertyName("referred_player_id")] public string ReferredPlayerId { get; set; } = "";

    [Key(3), JsonPropertyName("source")] public string Source { get; set; } = "";

    [Key(4), JsonPropertyName("created_at")] public DateTime CreatedAt { get; set; }

    [Key(5), JsonPropertyName("updated_at")] public DateTime UpdatedAt { get; set; }

    /// <summary>How far the invited player has come, by the name of the condition.</summary>
    [Key(6), JsonPropertyName("progressions")] public Dictionary<string, int>? Progressions { get; set; } = [];

    [Key(7), JsonPropertyName("level_at_attribution")] public int LevelAtAttribution { get; set; }

    /// <summary>Stays on the server.</summary>
    [IgnoreMember, JsonIgnore] public Dictionary<string, object?>? Metadata { get; set; }
}
