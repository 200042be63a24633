/*
 * Pairs a text with an id and a client time.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A text that the server sends back.</summary>
[MessagePackObject]
public sealed class EchoRequest
{
    [Key(0)] public string Message { get; set; } = "";

    /// <summary>
    /// Each new request gets its own GUID unless the caller sets one.
    /// </summary>
    [Key(1)] public string RequestId { get; set; } = Guid.NewGuid().ToString();

    [Key(2)] public DateTime ClientTimestamp { get; set; } = DateTime.UtcNow;
}
