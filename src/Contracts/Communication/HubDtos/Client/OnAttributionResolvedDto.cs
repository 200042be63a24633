/*
 * Brings the client a player's attribution, which may be null, as a MessagePack array with the
 * version first.
 */
using MessagePack;
using ZarederIdeve.Contracts.Entities.Players;

namespace ZarederIdeve.Contracts.Communication.HubDtos.Client;

/// <summary>The server has found out where this install came from.</summary>
[MessagePackObject]
public sealed class OnAttributionResolvedDto
{
    /// <summary>
    /// MessagePack creates the object here and then sets the properties, so a received version
    /// replaces the default.
    /// </summary>
    [SerializationConstructor]
    public OnAttributionResolvedDto() { }

    public OnAttributionResolvedDto(PlayerAttribution? attribution) => Attribution = attribution;

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public PlayerAttribution? Attribution { get; set; }
}
