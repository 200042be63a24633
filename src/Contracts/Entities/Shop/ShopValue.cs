using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Shop;

/// <summary>A value of a storefront's custom data; <see cref="CustomData"/> reads it.</summary>
[MessagePackObject]
public sealed class ShopValue
{
    /// <summary>Which of the other members holds the value.</summary>
    [Key(0), JsonPropertyName("type")] public string? Type { get; set; } = ShopValueTypes.String;

    [Key(1), JsonPropertyName("i")] public long I { get; set; }

    [Key(2), JsonPropertyName("f")] public double F { get; set; }

    [Key(3), JsonPropertyName("s")] public string? S { get; set; }

    [Key(4), JsonPropertyName("b")] public bool B { get; set; }
}
