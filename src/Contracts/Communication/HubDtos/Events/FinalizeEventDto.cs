/*
 * Names the event instance to end and passes a text payload along with it.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Ends the player's part in an event.</summary>
[MessagePackObject]
public sealed class FinalizeEventDto
{
    [SerializationConstructor]
    public FinalizeEventDto() { }

    /// <summary>
    /// Both values may be null, and nothing here checks them.
    /// </summary>
    public FinalizeEventDto(string? eventInstanceId, string? payload) => (EventInstanceId, Payload) = (eventInstanceId, payload);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }

    [Key(2)] public string? Payload { get; set; }
}
