using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>Registers a new install. Sent again with the same id, it gives the same account.</summary>
public sealed class AuthInstallRequest
{
    [JsonPropertyName("install_request_id")] public string? InstallRequestId { get; set; }

    [JsonPropertyName("client_instance_id")] public string? ClientInstanceId { get; set; }

    [JsonPropertyName("platform")] public string? Platform { get; set; }

    [JsonPropertyName("device_id")] public string? DeviceId { get; set; }
}
