/*
 * Tells whether the session ends, with optional providers and an optional account switch.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What signing out has led to.</summary>
[MessagePackObject]
public sealed class SignOutProviderResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool EndsSession { get; set; }

    [Key(2)] public List<string>? SignedInProviders { get; set; }

    /// <summary>
    /// Holds tokens when set: never log it.
    /// </summary>
    [Key(3)] public AccountSwitchDto? Switch { get; set; }
}
