using System.Globalization;

namespace DorvoBrumo.Ads;

/// <summary>The displayed ads of one format, in this run and over the life of the install, for the scripts to judge by.</summary>
public sealed class AdStatistics(string lifetimeKey, string lifetimeCountKey)
{
    public const int MaxLifetimeStats = 100;

    readonly List<AdImpressionRecord> m_session = [];
    readonly List<double> m_endedMs = [];

    /// <summary>Revenue that was reported before its display, by ad unit.</summary>
    readonly Dictionary<string, (double Revenue, string Precision)> m_pendingRevenue = [];

    LocalCache<AdImpressionRecord>? m_store;
    List<AdImpressionRecord>? m_lifetime;

    /// <summary>Copies for the scripts, kept until their lists change.</summary>
    object[]? m_sessionArray;
    object[]? m_lifetimeArray;
    double[]? m_endedArray;

    public int DisplayedThisSession => m_session.Count;

    public int LifetimeCount => Config.Get(lifetimeCountKey, 0);

    public double LastEndedMs => m_endedMs.Count > 0 ? m_endedMs[^1] : 0;

    public double[] EndedArray => m_endedArray ??= [.. m_endedMs];

    public object[] SessionArray => m_sessionArray ??= [.. m_session.Select(record => record.ForScripts())];

    /// <summary>The oldest first.</summary>
    public object[] LifetimeArray => m_lifetimeArray ??= [.. Lifetime.Select(record => record.ForScripts())];

    LocalCache<AdImpressionRecord> Store => m_store ??= new(lifetimeKey, maxDocuments: MaxLifetimeStats);

    List<AdImpressionRecord> Lifetime => m_lifetime ??= LoadLifetime();

    public void AddEnd(double endMs)
    {
        m_endedMs.Add(endMs);
        m_endedArray = null;
    }

    public void AddDisplay(int level, string? placement, string? unit, AdInfo ad)
    {
        m_pendingRevenue.Remove(unit ?? "", out var paid);
        var record = new AdImpressionRecord
        {
            Level = level,
            Placement = placement ?? "",
            Network = ad.Network,
            AdUnit = unit ?? "",
            CreativeId = ad.CreativeId,
            TimestampMs = TimeUtility.UnixMilliseconds,
            Revenue = paid.Revenue,
            RevenuePrecision = paid.Precision ?? "",
        };
        m_session.Add(record);
        Lifetime.Add(record);
        if (Lifetime.Count > MaxLifetimeStats) Lifetime.RemoveAt(0);
        Save(record);
        Config.Set(lifetimeCountKey, LifetimeCount + 1);
    }

    /// <summary>
    /// Attributes revenue to the creative's latest display, else to the unit's latest unpaid one, else to its next one.
    /// </summary>
    public void AddRevenue(string unit, AdInfo ad)
    {
        var paid = (Revenue: Math.Max(0, ad.Revenue), Precision: ad.RevenuePrecision);
        var record = m_session.FindLast(each => each.AdUnit == unit && each.CreativeId == ad.CreativeId)
            ?? m_session.FindLast(each => each.AdUnit == unit && string.IsNullOrEmpty(each.RevenuePrecision));
        if (record == null)
        {
            m_pendingRevenue[unit] = paid;
            return;
        }

        record.Revenue = paid.Revenue;
        record.RevenuePrecision = paid.Precision;
        Save(record);
    }

    void Save(AdImpressionRecord record)
    {
        (m_sessionArray, m_lifetimeArray) = (null, null);
        AppLovinMaxService.Guard("failed to persist " + lifetimeKey,
            () => Store.CreateOrUpdate(record.TimestampMs.ToString(CultureInfo.InvariantCulture), record));
    }

    List<AdImpressionRecord> LoadLifetime()
    {
        try { return [.. Store.GetLast(MaxLifetimeStats).OrderBy(record => record.TimestampMs)]; }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[AppLovinMaxService] " + lifetimeKey + " history unreadable — starting "
                + "empty", exception));
            return [];
        }
    }
}
