using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Changes the player's name and picture.</summary>
[MessagePackObject]
public sealed class UpdatePlayerProfileDto
{
    [SerializationConstructor]
    public UpdatePlayerProfileDto() { }

    public UpdatePlayerProfileDto(string? username, ProfilePictureInfo? profilePicture) =>
        (Username, ProfilePicture) = (username, profilePicture);

    [Key(0)] public int Version { get; set; } = 1;

    /// <summary>Null leaves the name as it is.</summary>
    [Key(1)] public string? Username { get; set; }

    [Key(2)] public ProfilePictureInfo? ProfilePicture { get; set; }
}
