using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Auth;

/// <summary>Why the server has opened no session.</summary>
public sealed class AuthErrorResponse
{
    /// <summary>One of the <see cref="AuthErrorCodes"/>.</summary>
    [JsonPropertyName("error")] public string? Error { get; set; }
}
