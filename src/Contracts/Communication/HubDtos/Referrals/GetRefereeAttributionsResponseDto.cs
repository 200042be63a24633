/*
 * Returns the attributions as a list that starts out empty, not null.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whom this player has invited.</summary>
[MessagePackObject]
public sealed class GetRefereeAttributionsResponseDto
{
    [SerializationConstructor]
    public GetRefereeAttributionsResponseDto() { }

    /// <summary>
    /// Stores the caller's list itself, without a copy, so later changes to that list show up here.
    /// </summary>
    public GetRefereeAttributionsResponseDto(List<ReferralAttribution> attributions) => Attributions = attributions;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public List<ReferralAttribution> Attributions { get; set; } = [];
}
