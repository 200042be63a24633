/*
 * Sends a device id, its push token and its platform in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Registers a device for push messages.</summary>
[MessagePackObject]
public sealed class RegisterPlayerDeviceDto
{
    [SerializationConstructor]
    public RegisterPlayerDeviceDto() { }

    /// <summary>
    /// The three strings have the same type, so a wrong order compiles without an error.
    /// </summary>
    public RegisterPlayerDeviceDto(string? deviceId, string? deviceToken, string? platform) =>
        (DeviceId, DeviceToken, Platform) = (deviceId, deviceToken, platform);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? DeviceId { get; set; }

    [Key(2)] public string? DeviceToken { get; set; }

    [Key(3)] public string? Platform { get; set; }
}
