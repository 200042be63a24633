/*
 * Returns one flag, false until set, in an array with the version in slot 0.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the device was removed.</summary>
[MessagePackObject]
public sealed class UnregisterPlayerDeviceResponseDto
{
    public UnregisterPlayerDeviceResponseDto() { }

    public UnregisterPlayerDeviceResponseDto(bool success) => Success = success;

    /// <summary>
    /// Reading goes through this constructor, so its arguments must keep the order of keys 0 and 1.
    /// </summary>
    [SerializationConstructor]
    public UnregisterPlayerDeviceResponseDto(int version, bool success) => (Version, Success) = (version, success);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Success { get; set; }
}
