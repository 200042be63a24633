/*
 * Answers with a version and, when set, a whole storefront in the same reply.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The purchases are stored.</summary>
[MessagePackObject]
public sealed class SaveIAPRecordsResponseDto
{
    public SaveIAPRecordsResponseDto() { }

    /// <summary>
    /// Shop is set after construction, from key 3. No member uses slots 1 and 2, which are written
    /// as nil.
    /// </summary>
    [SerializationConstructor]
    public SaveIAPRecordsResponseDto(int version) => Version = version;

    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    /// <summary>The storefront after these purchases.</summary>
    [Key(3), JsonPropertyName("shop")] public GetShopResponseDto? Shop { get; set; }
}
