/*
 * Reports the outcome as a flag in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Arrives only if the server didn't fail as asked.</summary>
[MessagePackObject]
public sealed class TriggerGameExceptionResponseDto
{
    public TriggerGameExceptionResponseDto() { }

    /// <summary>
    /// Sets the flag alone and leaves Version at 1; without this argument Success starts as false.
    /// </summary>
    public TriggerGameExceptionResponseDto(bool success) => Success = success;

    [SerializationConstructor]
    public TriggerGameExceptionResponseDto(int version, bool success) => (Version, Success) = (version, success);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Success { get; set; }
}
