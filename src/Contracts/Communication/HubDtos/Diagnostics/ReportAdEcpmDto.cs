using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What an ad that was shown earns.</summary>
[MessagePackObject]
public sealed class ReportAdEcpmDto
{
    /// <summary>Revenue per thousand impressions.</summary>
    [Key(0)] public double Ecpm { get; set; }

    [Key(1)] public string Network { get; set; } = "";

    [Key(2)] public string AdUnitId { get; set; } = "";
}
