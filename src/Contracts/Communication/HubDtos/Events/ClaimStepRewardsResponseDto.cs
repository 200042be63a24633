/*
 * Returns the progress with a text result, either of which may be null.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Events;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player's progress after a claim.</summary>
[MessagePackObject]
public sealed class ClaimStepRewardsResponseDto
{
    /// <summary>
    /// Chosen for reading, so the version in the message reaches the object through the Version
    /// setter.
    /// </summary>
    [SerializationConstructor]
    public ClaimStepRewardsResponseDto() { }

    public ClaimStepRewardsResponseDto(PlayerEventProgress? progress, string? resultPayload) =>
        (Progress, ResultPayload) = (progress, resultPayload);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public PlayerEventProgress? Progress { get; set; }

    [Key(2)] public string? ResultPayload { get; set; }
}
