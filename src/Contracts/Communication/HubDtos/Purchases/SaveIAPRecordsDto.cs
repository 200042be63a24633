/*
 * Sends a list of records with an optional shop version, in three slots.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.IAP;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Hands purchases to the server.</summary>
[MessagePackObject]
public sealed class SaveIAPRecordsDto
{
    public SaveIAPRecordsDto() { }

    public SaveIAPRecordsDto(List<IAPRecord>? records) => Records = records;

    /// <summary>
    /// Covers keys 0 and 1 only. Key 2 has no argument here and is set through its property after
    /// construction.
    /// </summary>
    [SerializationConstructor]
    public SaveIAPRecordsDto(int version, List<IAPRecord>? records) => (Version, Records) = (version, records);

    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("record")] public List<IAPRecord>? Records { get; set; }

    /// <summary>
    /// No constructor sets it, so it stays null until the caller assigns it.
    /// </summary>
    [Key(2), JsonPropertyName("known_shop_version")] public string? KnownShopVersion { get; set; }
}
