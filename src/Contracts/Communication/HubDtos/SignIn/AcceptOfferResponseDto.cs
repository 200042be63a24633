/*
 * Reports an AcceptOfferOutcome, with optional providers and an optional account switch.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What accepting an offer has led to.</summary>
[MessagePackObject]
public sealed class AcceptOfferResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public AcceptOfferOutcome Outcome { get; set; }

    [Key(2)] public List<string>? SignedInProviders { get; set; }

    /// <summary>
    /// Holds tokens when set, so this answer must not be logged either.
    /// </summary>
    [Key(3)] public AccountSwitchDto? Switch { get; set; }
}
