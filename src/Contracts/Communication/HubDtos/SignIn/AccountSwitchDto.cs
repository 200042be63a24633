using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Moves the device to another player, with that player's session and save. Holds secrets: never log it.</summary>
[MessagePackObject]
public sealed class AccountSwitchDto
{
    [Key(0)] public string? SwitchId { get; set; }

    [Key(1)] public PlayerAccountSummary? Target { get; set; }

    [Key(2)] public PlayerSave? TargetSave { get; set; }

    [Key(3)] public string? PlayerId { get; set; }

    [Key(4)] public string? SessionId { get; set; }

    [Key(5)] public string? AccessToken { get; set; }

    /// <summary>Lifetime of the access token in seconds.</summary>
    [Key(6)] public int ExpiresIn { get; set; }

    [Key(7)] public string? RefreshToken { get; set; }

    [Key(8)] public string? Kind { get; set; }

    [Key(9)] public string? Reason { get; set; }

    [Key(10)] public List<string>? SignedInProviders { get; set; }
}
