using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a block of data that the server has worked out in advance.</summary>
[MessagePackObject]
public sealed class GetBakedDataDto
{
    /// <summary>The name of the block.</summary>
    [Key(0)] public string? Context { get; set; }

    [Key(1)] public long KnownVersion { get; set; }
}
