using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>A session that the server has opened. Holds secrets: never log it.</summary>
public sealed class AuthSessionResponse
{
    [JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [JsonPropertyName("session_id")] public string? SessionId { get; set; }

    [JsonPropertyName("access_token")] public string? AccessToken { get; set; }

    /// <summary>Lifetime of the access token in seconds.</summary>
    [JsonPropertyName("expires_in")] public int ExpiresIn { get; set; }

    [JsonPropertyName("refresh_token")] public string? RefreshToken { get; set; }

    [JsonPropertyName("device_key")] public string? DeviceKey { get; set; }

    [JsonPropertyName("kind")] public string? Kind { get; set; }

    /// <summary>One of the <see cref="AuthOutcomes"/>.</summary>
    [JsonPropertyName("outcome")] public string? Outcome { get; set; }

    [JsonPropertyName("update_required")] public bool UpdateRequired { get; set; }

    /// <summary>The account's analytics id.</summary>
    [JsonPropertyName("talven_id")] public string? TalvenId { get; set; }
}
