/*
 * Wraps a nullable status summary in a versioned MessagePack array, so the summary nests as slot
 * 1.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>How the server is doing.</summary>
[MessagePackObject]
public sealed class GetServerStatusSummaryResponseDto
{
    public GetServerStatusSummaryResponseDto() { }

    public GetServerStatusSummaryResponseDto(ServerStatusSummary? summary) => Summary = summary;

    /// <summary>
    /// Restores the version that was sent, where the shorter constructor leaves it at 1.
    /// </summary>
    [SerializationConstructor]
    public GetServerStatusSummaryResponseDto(int version, ServerStatusSummary? summary) =>
        (Version, Summary) = (version, summary);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public ServerStatusSummary? Summary { get; set; }
}
