/*
 * Wraps a nullable progress object in a versioned MessagePack array.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Events;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The player's progress in an event.</summary>
[MessagePackObject]
public sealed class GetEventProgressResponseDto
{
    [SerializationConstructor]
    public GetEventProgressResponseDto() { }

    public GetEventProgressResponseDto(PlayerEventProgress? progress) => Progress = progress;

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>
    /// The type doesn't promise a value, so readers must handle null here.
    /// </summary>
    [Key(1)] public PlayerEventProgress? Progress { get; set; }
}
