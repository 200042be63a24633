/*
 * Brings the client a referral attribution, which may be null, behind a version number.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace ZarederIdeve.Contracts.Communication.HubDtos.Client;

/// <summary>An invitation to or from this player has changed.</summary>
[MessagePackObject]
public sealed class OnReferralAttributionUpdatedDto
{
    [SerializationConstructor]
    public OnReferralAttributionUpdatedDto() { }

    public OnReferralAttributionUpdatedDto(ReferralAttribution? attribution) => Attribution = attribution;

    /// <summary>
    /// Position 0 in the array; renumbering the keys would break peers that still use the present
    /// order.
    /// </summary>
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public ReferralAttribution? Attribution { get; set; }
}
