/*
 * Counts purchases in total, by offer and by tag; Total is stored, not summed from the
 * dictionaries, so code that records a purchase has to update each count itself.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>How often the player has bought something.</summary>
[MessagePackObject]
public sealed class PlayerPurchaseCounters
{
    [Key(0), JsonPropertyName("total")] public int Total { get; set; }

    [Key(1), JsonPropertyName("by_offer")] public Dictionary<string, int> ByOffer { get; set; } = [];

    [Key(2), JsonPropertyName("by_tag")] public Dictionary<string, int> ByTag { get; set; } = [];

    // The server's own sequence numbers.
    [IgnoreMember, JsonIgnore] public long Seq { get; set; }
    [IgnoreMember, JsonIgnore] public long AppliedSeq { get; set; }
}
