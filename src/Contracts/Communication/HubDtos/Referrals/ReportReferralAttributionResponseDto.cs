/*
 * Carries a status text and a flag worked out from it, with an optional attribution and referrer
 * profile.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the invitation counts.</summary>
[MessagePackObject]
public sealed class ReportReferralAttributionResponseDto
{
    /// <summary>
    /// Reading does not evaluate the status again: Accepted comes from its own slot.
    /// </summary>
    [SerializationConstructor]
    public ReportReferralAttributionResponseDto() { }

    public ReportReferralAttributionResponseDto(string status, ReferralAttribution? attribution)
    {
        (Status, Attribution) = (status, attribution);
        // A repeated report for the same referrer counts too. The match is exact and
        // case-sensitive, so "Attributed" gives false.
        Accepted = status is "attributed" or "already_attributed_to_same_referrer";
    }

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string Status { get; set; } = "";

    [Key(2)] public bool Accepted { get; set; }

    [Key(3)] public ReferralAttribution? Attribution { get; set; }

    [Key(4)] public ReferralReferrerProfile? Referrer { get; set; }
}
