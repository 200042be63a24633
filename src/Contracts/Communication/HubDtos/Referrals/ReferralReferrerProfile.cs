/*
 * Copies four values out of a Player, so that the rest of that object is not sent along.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What an invited player sees of the one who invited them.</summary>
[MessagePackObject]
public sealed class ReferralReferrerProfile
{
    [SerializationConstructor]
    public ReferralReferrerProfile() { }

    /// <summary>
    /// The player must not be null. The ! operators check nothing at run time, so the caller must
    /// pass a player whose IDs and name are set.
    /// </summary>
    public ReferralReferrerProfile(Player player) =>
        (PlayerId, ShortId, Username, ProfilePicture) = (player.Id!, player.ShortId!, player.Username!, player.ProfilePicture);

    [Key(0)] public string PlayerId { get; set; } = "";

    [Key(1)] public string ShortId { get; set; } = "";

    [Key(2)] public string Username { get; set; } = "";

    [Key(3)] public ProfilePictureInfo? ProfilePicture { get; set; }
}
