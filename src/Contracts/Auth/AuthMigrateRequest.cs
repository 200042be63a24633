/*
 * Carries a Firebase ID token and the client's own details as JSON. The attributes fix the names
 * on the wire, so a property can be renamed without changing the format.
 */
using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>Takes over the account of an earlier Firebase user.</summary>
public sealed class AuthMigrateRequest
{
    [JsonPropertyName("firebase_id_token")] public string? FirebaseIdToken { get; set; }

    [JsonPropertyName("client_instance_id")] public string? ClientInstanceId { get; set; }

    [JsonPropertyName("platform")] public string? Platform { get; set; }

    [JsonPropertyName("device_id")] public string? DeviceId { get; set; }
}
