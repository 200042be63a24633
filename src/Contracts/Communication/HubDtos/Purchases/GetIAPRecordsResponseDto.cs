/*
 * Carries a list of records that can be null, by slot in MessagePack and by name in JSON.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.IAP;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The purchases that the server knows of.</summary>
[MessagePackObject]
public sealed class GetIAPRecordsResponseDto
{
    public GetIAPRecordsResponseDto() { }

    public GetIAPRecordsResponseDto(List<IAPRecord>? records) => Records = records;

    [SerializationConstructor]
    public GetIAPRecordsResponseDto(int version, List<IAPRecord>? records) => (Version, Records) = (version, records);

    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    /// <summary>
    /// The JSON name is the singular "record", as in SaveIAPRecordsDto; changing it would break
    /// peers that read JSON.
    /// </summary>
    [Key(1), JsonPropertyName("record")] public List<IAPRecord>? Records { get; set; }
}
