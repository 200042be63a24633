/*
 * Holds a team's profile together with its members and the requests to join it. Creating a team
 * does not add its founder: Members starts empty and the caller fills it with TeamMember objects.
 * The keys run from 13 to 24, and as MessagePack array positions they must keep these numbers
 * although the slots before them are empty.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Entities.Teams;

/// <summary>A group of players.</summary>
[MessagePackObject]
public sealed class Team
{
    /// <summary>
    /// Used for reading stored teams. CreatedAt stays at DateTime.MinValue and JoinRequests at null
    /// unless the data supplies them.
    /// </summary>
    [SerializationConstructor]
    public Team() { }

    public Team(string? name, string? description, string? countryCode, ProfilePictureInfo? profilePicture, bool isPublic,
        string? shortId)
    {
        (Name, Description, CountryCode, IsPublic, ShortId) = (name, description, countryCode, isPublic, shortId);
        ProfilePicture = profilePicture ?? ProfilePictureInfo.Default;
        CreatedAt = DateTime.UtcNow;
        // Only this constructor starts the list, so code that handles a team that was read in has
        // to allow for null.
        JoinRequests = [];
    }

    [Key(13), JsonPropertyName("id")] public string Id { get; set; } = Guid.NewGuid().ToString("N");

    [Key(14), JsonPropertyName("short_id")] public string? ShortId { get; set; }

    [Key(15), JsonPropertyName("name")] public string? Name { get; set; }

    [Key(16), JsonPropertyName("country_code")] public string? CountryCode { get; set; }

    [Key(17), JsonPropertyName("description")] public string? Description { get; set; }

    [Key(18), JsonPropertyName("profile_picture")] public ProfilePictureInfo? ProfilePicture { get; set; }

    [Key(19), JsonPropertyName("is_public")] public bool IsPublic { get; set; }

    [Key(20), JsonPropertyName("members")] public List<TeamMember> Members { get; set; } = [];

    [Key(21), JsonPropertyName("last_updated")] public DateTime LastUpdated { get; set; } = DateTime.UtcNow;

    [Key(22), JsonPropertyName("random_seed")] public double RandomSeed { get; set; } = Random.Shared.NextDouble();

    [Key(23), JsonPropertyName("created_at")] public DateTime CreatedAt { get; set; }

    [Key(24), JsonPropertyName("join_requests")] public List<TeamJoinRequest>? JoinRequests { get; set; }
}
