using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Reports progress in an event that the server runs.</summary>
[MessagePackObject]
public sealed class SetEventProgressDto
{
    [SerializationConstructor]
    public SetEventProgressDto() { }

    public SetEventProgressDto(string? eventInstanceId, string? payload) =>
        (EventInstanceId, Payload) = (eventInstanceId, payload);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }

    /// <summary>JSON whose form depends on the event.</summary>
    [Key(2)] public string? Payload { get; set; }
}
