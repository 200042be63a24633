/*
 * Carries the refresh token and the client's instance id as JSON; a field that is absent stays
 * null.
 */
using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>Renews a session.</summary>
public sealed class AuthRefreshRequest
{
    [JsonPropertyName("refresh_token")] public string? RefreshToken { get; set; }

    [JsonPropertyName("client_instance_id")] public string? ClientInstanceId { get; set; }
}
