/*
 * Returns the picture's address as a nullable text in a versioned MessagePack array.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The public address of a Facebook user's picture.</summary>
[MessagePackObject]
public sealed class GetFacebookPublicProfilePictureUrlResponseDto
{
    public GetFacebookPublicProfilePictureUrlResponseDto() { }

    public GetFacebookPublicProfilePictureUrlResponseDto(string? publicUrl) => PublicUrl = publicUrl;

    /// <summary>
    /// Parameter 0 goes with Key(0) and parameter 1 with Key(1); swapping them would break the
    /// match.
    /// </summary>
    [SerializationConstructor]
    public GetFacebookPublicProfilePictureUrlResponseDto(int version, string? publicUrl) =>
        (Version, PublicUrl) = (version, publicUrl);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? PublicUrl { get; set; }
}
