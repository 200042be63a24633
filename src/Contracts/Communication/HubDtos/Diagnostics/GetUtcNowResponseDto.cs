/*
 * Returns one time value in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The server's clock.</summary>
[MessagePackObject]
public sealed class GetUtcNowResponseDto
{
    public GetUtcNowResponseDto() { }

    /// <summary>
    /// Stores the time as given, without converting it, so the caller must pass UTC.
    /// </summary>
    public GetUtcNowResponseDto(DateTime utcNow) => UtcNow = utcNow;

    [SerializationConstructor]
    public GetUtcNowResponseDto(int version, DateTime utcNow) => (Version, UtcNow) = (version, utcNow);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public DateTime UtcNow { get; set; }
}
