/*
 * Names an event instance, the step numbers to claim and an extra text payload.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Claims the rewards of an event's steps.</summary>
[MessagePackObject]
public sealed class ClaimStepRewardsDto
{
    /// <summary>
    /// MessagePack uses this constructor and then the setters, so a new property needs a Key but no
    /// new parameter.
    /// </summary>
    [SerializationConstructor]
    public ClaimStepRewardsDto() { }

    public ClaimStepRewardsDto(string? eventInstanceId, int[]? steps, string? payload) =>
        (EventInstanceId, Steps, Payload) = (eventInstanceId, steps, payload);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? EventInstanceId { get; set; }

    [Key(2)] public int[]? Steps { get; set; }

    [Key(3)] public string? Payload { get; set; }
}
