/*
 * Gives a short view of an account that can be written as a MessagePack array or as JSON with
 * snake_case names.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>As much of an account as a player needs to recognise it.</summary>
[MessagePackObject]
public sealed class PlayerAccountSummary
{
    /// <summary>
    /// The number fixes the array slot and the text fixes the JSON field, so renaming the property
    /// changes neither format.
    /// </summary>
    [Key(0), JsonPropertyName("id")] public string? Id { get; set; }

    [Key(1), JsonPropertyName("username")] public string? Username { get; set; }

    [Key(2), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    [Key(3), JsonPropertyName("level")] public int Level { get; set; }

    [Key(4), JsonPropertyName("last_login_at")] public DateTime? LastLoginAt { get; set; }

    [Key(5), JsonPropertyName("coins")] public int Coins { get; set; }
}
