/*
 * Pairs an attribution with a profile of the referrer; either can be null.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Who has invited this player, if anybody.</summary>
[MessagePackObject]
public sealed class GetReferralAttributionResponseDto
{
    [SerializationConstructor]
    public GetReferralAttributionResponseDto() { }

    /// <summary>
    /// Sets the attribution alone. To send the profile too, the caller must assign Referrer
    /// afterwards.
    /// </summary>
    public GetReferralAttributionResponseDto(ReferralAttribution? attribution) => Attribution = attribution;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public ReferralAttribution? Attribution { get; set; }

    [Key(2)] public ReferralReferrerProfile? Referrer { get; set; }
}
