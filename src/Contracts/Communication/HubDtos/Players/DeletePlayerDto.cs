/*
 * Carries no player id, just a version, so the account must come from the signed-in connection.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Deletes the signed-in account.</summary>
[MessagePackObject]
public sealed class DeletePlayerDto
{
    public DeletePlayerDto() { }

    [SerializationConstructor]
    public DeletePlayerDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
