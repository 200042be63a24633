/*
 * Pairs a reward's type with its amount, as an element of IAPRecord.Rewards.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.IAP;

/// <summary>Something that a purchase has granted.</summary>
[MessagePackObject]
public sealed class IAPReward
{
    public IAPReward() { }

    /// <summary>
    /// MessagePack matches these parameters to keys 0 and 1 by position, so their order must follow
    /// the keys.
    /// </summary>
    [SerializationConstructor]
    public IAPReward(string? type, long amount) => (Type, Amount) = (type, amount);

    [Key(0), JsonPropertyName("type")] public string? Type { get; set; }

    [Key(1), JsonPropertyName("amount")] public long Amount { get; set; }
}
