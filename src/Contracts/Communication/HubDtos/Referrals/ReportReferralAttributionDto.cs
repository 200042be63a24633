/*
 * Sends a referrer's player ID and a source, with optional details of the link and campaign, in 13
 * slots. The constructor with arguments fills those two; the details are set one by one.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Reports who has invited this player.</summary>
[MessagePackObject]
public sealed class ReportReferralAttributionDto
{
    /// <summary>
    /// Values are read by slot, so a new detail needs a new key at the end; renumbering would mix
    /// up the values between builds.
    /// </summary>
    [SerializationConstructor]
    public ReportReferralAttributionDto() { }

    public ReportReferralAttributionDto(string referrerPlayerId, string source) =>
        (ReferrerPlayerId, Source) = (referrerPlayerId, source);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string ReferrerPlayerId { get; set; } = "";

    [Key(2)] public string Source { get; set; } = "";

    [Key(3)] public string? ReferralId { get; set; }

    [Key(4)] public string? DeepLinkValue { get; set; }

    [Key(5)] public string? Campaign { get; set; }

    [Key(6)] public string? MediaSource { get; set; }

    [Key(7)] public string? Channel { get; set; }

    [Key(8)] public string? InviteeAppsflyerId { get; set; }

    [Key(9)] public bool IsDeferred { get; set; }

    [Key(10)] public string? InviterAppsflyerId { get; set; }

    [Key(11)] public string? InviteLink { get; set; }

    [Key(12)] public string? InviterTalvenId { get; set; }
}
