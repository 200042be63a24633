/*
 * Sends a Graph address and a Facebook user id in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the public address of a Facebook user's picture.</summary>
[MessagePackObject]
public sealed class GetFacebookPublicProfilePictureUrlDto
{
    /// <summary>
    /// MessagePack starts from this empty object and then sets each property, so reading a message
    /// depends on the setters.
    /// </summary>
    [SerializationConstructor]
    public GetFacebookPublicProfilePictureUrlDto() { }

    public GetFacebookPublicProfilePictureUrlDto(string? graphUrl, string? facebookUserId) =>
        (GraphUrl, FacebookUserId) = (graphUrl, facebookUserId);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? GraphUrl { get; set; }

    [Key(2)] public string? FacebookUserId { get; set; }
}
