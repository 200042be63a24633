using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>Signs in with the device's key or with its id, never both.</summary>
public sealed class AuthDeviceRequest
{
    [JsonPropertyName("device_key")] public string? DeviceKey { get; set; }

    [JsonPropertyName("device_id")] public string? DeviceId { get; set; }

    [JsonPropertyName("client_instance_id")] public string? ClientInstanceId { get; set; }

    [JsonPropertyName("platform")] public string? Platform { get; set; }
}
