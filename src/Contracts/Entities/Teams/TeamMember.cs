/*
 * Links a player to a team by role and joining time, and carries a copy of the player's visible
 * details. The constructor fills that copy through Update, which callers run again when the player
 * changes.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Enums;

namespace ZarederIdeve.Contracts.Entities.Teams;

/// <summary>A player in a team, with a copy of what the others see of them.</summary>
[MessagePackObject]
public sealed class TeamMember
{
    [SerializationConstructor]
    public TeamMember() { }

    public TeamMember(Player player, TeamRole role)
    {
        Update(player);
        (Role, JoinedAt) = (role, DateTime.UtcNow);
    }

    [Key(0), JsonPropertyName("player_id")] public string? PlayerId { get; set; }

    [Key(1), JsonPropertyName("username")] public string? Username { get; set; }

    [Key(2), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    [Key(3), JsonPropertyName("role")] public TeamRole Role { get; set; }

    [Key(4), JsonPropertyName("joined_at")] public DateTime JoinedAt { get; set; }

    [Key(5), JsonPropertyName("premium_expires_at")] public int PremiumExpiresAt { get; set; }

    [Key(6), JsonPropertyName("last_updated")] public DateTime LastUpdated { get; set; } = DateTime.UtcNow;

    /// <summary>
    /// Role and JoinedAt are left as they are, so a refresh never alters the membership itself.
    /// ProfilePicture is the player's own object, not a clone, so a later SetFrame on it shows in
    /// both places until one of them is replaced.
    /// </summary>
    public void Update(Player player)
    {
        (PlayerId, Username, ProfilePicture) = (player.Id, player.Username, player.ProfilePicture);
        (PremiumExpiresAt, LastUpdated) = (player.PremiumExpiresAt, DateTime.UtcNow);
    }
}
