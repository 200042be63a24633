/*
 * Describes one entry of Player.Devices, with its own id beside the device's id and token.
 * MessagePack builds it through the constructor with five parameters and sets the two times
 * afterwards.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>A device that is registered for push messages.</summary>
[MessagePackObject]
public sealed class PlayerDevice
{
    public PlayerDevice() { }

    public PlayerDevice(string? deviceId, string? deviceToken, string? platform, string? build) =>
        (DeviceId, DeviceToken, Platform, Build) = (deviceId, deviceToken, platform, build);

    /// <summary>
    /// MessagePack matches these parameters to keys 0 to 4 by position, so their order must follow
    /// the keys. A null id keeps the one just generated.
    /// </summary>
    [SerializationConstructor]
    public PlayerDevice(string? id, string? deviceId, string? deviceToken, string? platform, string? build)
        : this(deviceId, deviceToken, platform, build) => Id = id ?? Id;

    [Key(0), JsonPropertyName("id")] public string Id { get; set; } = Guid.NewGuid().ToString("N");

    [Key(1), JsonPropertyName("device_id")] public string? DeviceId { get; set; }

    [Key(2), JsonPropertyName("token")] public string? DeviceToken { get; set; }

    /// <summary>
    /// "unknown" survives only where no platform is passed; the constructors with parameters
    /// overwrite it, even with null.
    /// </summary>
    [Key(3), JsonPropertyName("platform")] public string? Platform { get; set; } = "unknown";

    [Key(4), JsonPropertyName("build")] public string? Build { get; set; }

    [Key(5), JsonPropertyName("created_at")] public DateTime CreatedAt { get; set; } = DateTime.UtcNow;

    [Key(6), JsonPropertyName("last_updated_at")] public DateTime LastUpdatedAt { get; set; } = DateTime.UtcNow;
}
