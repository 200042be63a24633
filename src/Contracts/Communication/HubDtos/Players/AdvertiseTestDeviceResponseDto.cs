/*
 * Returns a status with the listener's owner and a nickname, as plain texts.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What the testers' dashboard made of the device.</summary>
[MessagePackObject]
public sealed class AdvertiseTestDeviceResponseDto
{
    /// <summary>
    /// A free text, with no set of allowed values enforced here.
    /// </summary>
    [Key(0), JsonPropertyName("status")] public string Status { get; set; } = "";

    [Key(1), JsonPropertyName("listener_owner")] public string ListenerOwner { get; set; } = "";

    [Key(2), JsonPropertyName("nickname")] public string Nickname { get; set; } = "";
}
