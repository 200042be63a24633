using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A block of data that the server has worked out in advance.</summary>
[MessagePackObject]
public sealed class GetBakedDataResponseDto
{
    [Key(0)] public string? Json { get; set; }

    /// <summary>One of the <see cref="BakedDataCodes"/>.</summary>
    [Key(1)] public string? Code { get; set; }

    [Key(2)] public long Version { get; set; }
}
