/*
 * Picks out the progress to fetch by the id of the event instance.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the player's progress in an event.</summary>
[MessagePackObject]
public sealed class GetEventProgressDto
{
    [SerializationConstructor]
    public GetEventProgressDto() { }

    /// <summary>
    /// Sets the id without checking it and leaves Version at 1.
    /// </summary>
    public GetEventProgressDto(string? eventInstanceId) => EventInstanceId = eventInstanceId;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }
}
