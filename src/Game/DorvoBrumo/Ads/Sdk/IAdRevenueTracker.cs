namespace DorvoBrumo.Ads;

/// <summary>The attribution SDK, as far as ads are concerned: it sets their revenue against what the install has cost.</summary>
public interface IAdRevenueTracker
{
    void LogAdRevenue(string network, string mediation, string currency, double revenue, IReadOnlyDictionary<string, string> details);
}
