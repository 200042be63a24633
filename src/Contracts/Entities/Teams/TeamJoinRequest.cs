/*
 * Records who asked to join which team, with a copy of the player's name, picture and premium
 * expiry so that the request can be shown without loading the player. The copy is taken when the
 * request is built and renewed by Update.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Entities.Teams;

/// <summary>A player's request to join a team.</summary>
[MessagePackObject]
public sealed class TeamJoinRequest
{
    [SerializationConstructor]
    public TeamJoinRequest() { }

    public TeamJoinRequest(string? teamId, string? playerId, string? playerUsername, string? playerProfilePicture,
        int premiumExpiresAt)
    {
        TeamId = teamId;
        PlayerId = playerId;
        PlayerUsername = playerUsername;
        PlayerProfilePicture = playerProfilePicture;
        PremiumExpiresAt = premiumExpiresAt;
    }

    [Key(0), JsonPropertyName("team_id")] public string? TeamId { get; set; }

    [Key(1), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(2), JsonPropertyName("player_username")] public string? PlayerUsername { get; set; }

    [Key(3), JsonPropertyName("player_profile_picture")] public string? PlayerProfilePicture { get; set; }

    [Key(4), JsonPropertyName("requested_at")] public DateTime RequestedAt { get; set; } = DateTime.UtcNow;

    [Key(5), JsonPropertyName("premium_expires_at")] public int PremiumExpiresAt { get; set; }

    /// <summary>
    /// Leaves TeamId, PlayerId and RequestedAt alone and does not compare ids, so the caller must
    /// pass the same player. Only the picture's Value is copied, not its frame; without a picture
    /// the copy becomes null.
    /// </summary>
    public void Update(Player player) =>
        (PlayerUsername, PlayerProfilePicture, PremiumExpiresAt) =
        (player.Username, player.ProfilePicture?.Value, player.PremiumExpiresAt);
}
