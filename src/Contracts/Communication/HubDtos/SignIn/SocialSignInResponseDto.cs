using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What a sign-in has led to: it is done, or the server makes an offer.</summary>
[MessagePackObject]
public sealed class SocialSignInResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public SocialSignInOutcome Outcome { get; set; }

    [Key(2)] public string? OfferId { get; set; }

    [Key(3)] public string? Provider { get; set; }

    [Key(4)] public string? ProviderLabel { get; set; }

    /// <summary>The account that the credential belongs to.</summary>
    [Key(5)] public PlayerAccountSummary? Target { get; set; }

    /// <summary>The account that the device plays now.</summary>
    [Key(6)] public PlayerAccountSummary? Current { get; set; }

    /// <summary>The offer is to be accepted without asking the player.</summary>
    [Key(7)] public bool AutoAccept { get; set; }

    [Key(8)] public List<string>? SignedInProviders { get; set; }

    [Key(9)] public bool UpdateRequired { get; set; }

    /// <summary>Accepting removes the progress of the current account.</summary>
    [Key(10)] public bool ClaimRemovesProgress { get; set; }
}
