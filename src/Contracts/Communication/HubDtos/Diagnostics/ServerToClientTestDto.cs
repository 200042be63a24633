using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks the server to push a test message.</summary>
[MessagePackObject]
public sealed class ServerToClientTestDto
{
    public ServerToClientTestDto() { }

    [SerializationConstructor]
    public ServerToClientTestDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
