/*
 * Carries a version and a text from the server to the client.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos.Client;

/// <summary>Shows that the server reaches the client.</summary>
[MessagePackObject]
public sealed class OnTestMessageDto
{
    public OnTestMessageDto() { }

    public OnTestMessageDto(string? message) => Message = message;

    /// <summary>
    /// MessagePack matches the parameters to the keys by position, so version, key 0, must stay
    /// first.
    /// </summary>
    [SerializationConstructor]
    public OnTestMessageDto(int version, string? message) => (Version, Message) = (version, message);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? Message { get; set; }
}
