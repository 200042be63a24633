using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The only answer that comes without an envelope.</summary>
[MessagePackObject]
public sealed class EchoResponse
{
    [Key(0)] public string Message { get; set; } = "";

    [Key(1)] public string RequestId { get; set; } = "";

    [Key(2)] public DateTime Timestamp { get; set; }
}
