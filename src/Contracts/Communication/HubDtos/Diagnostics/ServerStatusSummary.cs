/*
 * Describes an instance by id, environment and number of connections, for MessagePack by slot and
 * for JSON by name.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The state of one server instance.</summary>
[MessagePackObject]
public sealed class ServerStatusSummary
{
    public ServerStatusSummary() { }

    /// <summary>
    /// There is no version in this type, so slot 0 is the instance id and the parameters start from
    /// there.
    /// </summary>
    [SerializationConstructor]
    public ServerStatusSummary(string? instanceId, string? environment, int connectionCount) =>
        (InstanceId, Environment, ConnectionCount) = (instanceId, environment, connectionCount);

    [Key(0), JsonPropertyName("instance_id")] public string? InstanceId { get; set; }

    [Key(1), JsonPropertyName("environment")] public string? Environment { get; set; }

    [Key(2), JsonPropertyName("connection_count")] public int ConnectionCount { get; set; }
}
