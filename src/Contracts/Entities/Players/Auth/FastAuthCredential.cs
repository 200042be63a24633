/*
 * Ties a player to a creation and an expiry time. It only carries them: checking the expiry is up
 * to whoever reads it.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players.Auth;

/// <summary>Whom a credential is for, and for how long.</summary>
[MessagePackObject]
public sealed class FastAuthCredential
{
    public FastAuthCredential() { }

    /// <summary>
    /// Matched to keys 0 to 2 by position; the two dates share a type, so swapping them would go
    /// unnoticed.
    /// </summary>
    [SerializationConstructor]
    public FastAuthCredential(string? playerId, DateTime createdAt, DateTime expiresAt) =>
        (PlayerId, CreatedAt, ExpiresAt) = (playerId, createdAt, expiresAt);

    [Key(0), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(1), JsonPropertyName("created_at")] public DateTime CreatedAt { get; set; }

    [Key(2), JsonPropertyName("expires_at")] public DateTime ExpiresAt { get; set; }
}
