namespace DorvoBrumo.Ads;

/// <summary>One displayed ad, as it is stored.</summary>
public sealed class AdImpressionRecord
{
    public int Level { get; set; }
    public string? Placement { get; set; }
    public string? Network { get; set; }
    public string? AdUnit { get; set; }
    public string? CreativeId { get; set; }
    public long TimestampMs { get; set; }

    /// <summary>Dollars; 0 and without a precision until the SDK has reported it.</summary>
    public double Revenue { get; set; }

    public string? RevenuePrecision { get; set; }

    public Dictionary<string, object> ForScripts() => new()
    {
        ["level"] = Level,
        ["placement"] = Placement ?? "",
        ["network"] = Network ?? "",
        ["adUnit"] = AdUnit ?? "",
        ["creativeId"] = CreativeId ?? "",
        ["timestampMs"] = (double)TimestampMs,
        ["revenue"] = Revenue,
        ["revenuePrecision"] = RevenuePrecision ?? "",
    };
}
