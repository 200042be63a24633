/*
 * Sorts an install into one campaign segment from its attribution status, campaign name and media
 * source. Classify returns the first match: the organic status, then ByCampaign, then
 * ByMediaSource, and Other if none fits. Both helpers share ByPartner, and matching ignores case.
 */
using System.Text.RegularExpressions;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>The kinds of campaign that bring players.</summary>
public static class CampaignSegments
{
    /// <summary>
    /// Several of these values are also the text searched for in names, so changing one changes the
    /// matching too.
    /// </summary>
    public const string Iaa = "iaa";
    public const string Iap = "iap";
    public const string Blended = "blended";
    public const string Organic = "organic";
    public const string Adjoe = "adjoe";
    public const string Mistplay = "mistplay";
    public const string Asa = "asa";
    public const string Restricted = "restricted";
    public const string Other = "other";

    public static IReadOnlyList<string> All { get; } = [Iaa, Iap, Blended, Organic, Adjoe, Mistplay, Asa, Restricted, Other];

    /// <summary>
    /// Exact and case-sensitive: "IAA" and null are unknown. A new segment must be added to All to
    /// be accepted.
    /// </summary>
    public static bool IsKnown(string? segment) => All.Contains(segment);

    /// <summary>By the campaign's name if that is conclusive, else by the media source.</summary>
    public static string Classify(string? status, string? campaign, string? mediaSource = null) =>
        status == AttributionStatuses.Organic ? Organic : ByCampaign(campaign ?? "") ?? ByMediaSource(mediaSource ?? "") ?? Other;

    static string? ByCampaign(string campaign)
    {
        // The first hit wins, so "iaa_iap_test" is iaa.
        if (Has(campaign, Iaa)) return Iaa;
        if (Has(campaign, Iap)) return Iap;
        if (Has(campaign, Blended) || Has(campaign, "hybrid")) return Blended;
        // "ASA_US" counts, as an underscore isn't a letter or digit. "Casa" doesn't, and the null
        // passes the decision to the media source.
        return ByPartner(campaign) ?? (HasToken(campaign, Asa) ? Asa : null);
    }

    static string? ByMediaSource(string source)
    {
        if (ByPartner(source) is { } partner) return partner;
        // Has compares literally, so the spellings with spaces and with underscores each need a
        // test.
        if (Has(source, "apple search ads") || Has(source, "apple_search_ads")) return Asa;
        return Has(source, Restricted) ? Restricted : null;
    }

    static string? ByPartner(string text) => Has(text, Adjoe) ? Adjoe : Has(text, Mistplay) ? Mistplay : null;

    static bool Has(string haystack, string needle) => haystack.Contains(needle, StringComparison.OrdinalIgnoreCase);

    /// <summary>As a word of its own: "asa" isn't in "casa".</summary>
    static bool HasToken(string haystack, string token) =>
        Regex.IsMatch(haystack, $@"(?<![\p{{L}}\p{{Nd}}]){token}(?![\p{{L}}\p{{Nd}}])", RegexOptions.IgnoreCase);
}
