/*
 * Carries a device ID in an array of two slots, version first; the constructor without a version
 * leaves it at 1.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Ends the push messages to a device.</summary>
[MessagePackObject]
public sealed class UnregisterPlayerDeviceDto
{
    public UnregisterPlayerDeviceDto() { }

    public UnregisterPlayerDeviceDto(string? deviceId) => DeviceId = deviceId;

    /// <summary>
    /// MessagePack matches the arguments to the keys by position, so their order must stay 0, 1.
    /// </summary>
    [SerializationConstructor]
    public UnregisterPlayerDeviceDto(int version, string? deviceId) => (Version, DeviceId) = (version, deviceId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? DeviceId { get; set; }
}
