/*
 * Names one provider as text, null when unset, beside a version number.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Signs out of a provider.</summary>
[MessagePackObject]
public sealed class SignOutProviderDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? Provider { get; set; }
}
