/*
 * Describes a device by code, name, model, system and app build, for MessagePack by slot and for
 * JSON by name.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Registers this device with the testers' dashboard that shows the code.</summary>
[MessagePackObject]
public sealed class AdvertiseTestDeviceDto
{
    /// <summary>
    /// The text properties start empty, not null, so a value left out by the caller looks like an
    /// empty text.
    /// </summary>
    [Key(0), JsonPropertyName("code")] public string Code { get; set; } = "";

    [Key(1), JsonPropertyName("device_name")] public string DeviceName { get; set; } = "";

    [Key(2), JsonPropertyName("device_model")] public string DeviceModel { get; set; } = "";

    [Key(3), JsonPropertyName("operating_system")] public string OperatingSystem { get; set; } = "";

    [Key(4), JsonPropertyName("app_version")] public string AppVersion { get; set; } = "";

    [Key(5), JsonPropertyName("build_number")] public int BuildNumber { get; set; }
}
