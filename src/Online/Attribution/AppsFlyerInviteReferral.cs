/*
 * Finds the values of an invitation in JSON whose layout varies between callbacks. Extract
 * flattens the given roots and their known nested maps into one ordered list, and each property
 * takes the first usable value found in it. The result is immutable, and AppsFlyerManager accepts
 * it as an invitation only if it has both a referrer and an invite signal.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using static AppsFlyerSupport.AppsFlyerManager;

namespace AppsFlyerSupport;

/// <summary>An invitation, as found in a deep link or in the data of an install.</summary>
public sealed record AppsFlyerInviteReferral
{
    /// <summary>
    /// The roots have depth 0, so up to four levels are searched. The limit also bounds the
    /// recursion through maps that nest the same keys.
    /// </summary>
    const int MaxDepth = 3;

    static readonly string[] s_nestedKeys = ["deepLink", "deep_link", "click_event", "data"];

    /// <summary>The callback that brought it.</summary>
    public string? Source { get; init; }

    /// <summary>The inviter's player id.</summary>
    public string? ReferrerId { get; init; }

    public string? DeepLinkValue { get; init; }

    public string? Campaign { get; init; }

    public string? MediaSource { get; init; }

    public string? Channel { get; init; }

    public string? SenderAppsflyerId { get; init; }

    public string? ReferralInviteId { get; init; }

    public string? InviterTalvenId { get; init; }

    public string? AppsflyerLink { get; init; }

    public string? AppsflyerShortLinkId { get; init; }

    /// <summary>The game was installed through the link.</summary>
    public bool IsDeferred { get; init; }

    public bool IsFirstLaunch { get; init; } = true;

    public bool HasReferrer => !string.IsNullOrWhiteSpace(ReferrerId);

    /// <summary>
    /// One sign is enough, and the link or short link id counts whatever its text is.
    /// </summary>
    public bool HasInviteSignal =>
        Is(DeepLinkValue, InviteDeepLinkValue) || Is(Campaign, InviteCampaign) || Is(MediaSource, InviteMediaSource)
        || !string.IsNullOrWhiteSpace(AppsflyerLink) || !string.IsNullOrWhiteSpace(AppsflyerShortLinkId);

    /// <summary>
    /// The SDK has no fixed place for these values. The first non-blank one wins: outer maps before nested ones, and keys in the
    /// order listed here.
    /// </summary>
    public static AppsFlyerInviteReferral Extract(string source, bool isDeferred, params JsonObject?[] roots)
    {
        // The list is depth-first: a root, then its nested maps, then the next root. Null roots
        // add nothing.
        var maps = roots.SelectMany(static root => WithNested(root, 0)).ToList();
        string? link = Find("link");
        return new()
        {
            Source = source,
            IsDeferred = isDeferred,
            IsFirstLaunch =
                maps.Select(static map => ReadBool(map["is_first_launch"])).FirstOrDefault(static it => it != null) ?? true,
            ReferrerId = Find("deep_link_sub1", "referrer_id", "af_referrer_customer_id", "customerID", "customer_id", "af_sub1"),
            DeepLinkValue = Find("deep_link_value"),
            Campaign = Find("campaign", "c"),
            MediaSource = Find("media_source", "pid"),
            Channel = Find("af_channel", "channel"),
            SenderAppsflyerId = Find("deep_link_sub2", "af_referrer_uid"),
            ReferralInviteId = Find("deep_link_sub3", "referral_invite_id", "af_sub3"),
            InviterTalvenId = Find("inviter_talven_id", "deep_link_sub4", "af_sub4"),
            AppsflyerLink = link,
            AppsflyerShortLinkId = FirstOf(maps.Select(ShortLinkIn)) ?? ExtractShortLinkId(link),
        };

        // The map goes before the key: with af_sub1 "A" in the outer map and deep_link_sub1 "B" in
        // a nested one, ReferrerId is "A", although deep_link_sub1 is listed first.
        string? Find(params string[] keys) => FirstOf(maps.Select(map => Read(map, keys)));
    }

    static bool Is(string? value, string expected) => string.Equals(value, expected, StringComparison.OrdinalIgnoreCase);

    static string? FirstOf(IEnumerable<string?> texts) => texts.FirstOrDefault(static text => !string.IsNullOrWhiteSpace(text));

    /// <summary>
    /// Values that aren't text are read as their JSON text, so the number 42 gives "42".
    /// </summary>
    static string? Read(JsonObject map, params string[] keys) => FirstOf(keys.Select(key => map[key]?.ToString()));

    /// <summary>
    /// A map without a short link may still have a path, whose segments are searched for the id.
    /// The whole link is tried only after this has failed for all maps.
    /// </summary>
    static string? ShortLinkIn(JsonObject map) =>
        Read(map, "shortlink", InviteCustomShortLinkParameter) ?? ExtractShortLinkId(null, Read(map, "path"));

    /// <summary>
    /// Accepts true and false as JSON or text, numbers, and the texts "1" and "0". A number is true
    /// if it has a nonzero digit, so 0.0 is false and 10 is true. Anything else gives null, which
    /// lets the search go on to the next map.
    /// </summary>
    static bool? ReadBool(JsonNode? value) => value?.ToString() switch
    {
        null => null,
        var text when bool.TryParse(text, out bool flag) => flag,
        var text when value.GetValueKind() == JsonValueKind.Number => text.Any(static digit => digit is >= '1' and <= '9'),
        "1" => true,
        "0" => false,
        _ => null,
    };

    /// <summary>
    /// Each map comes before the maps nested in it, which gives outer values their precedence.
    /// </summary>
    static IEnumerable<JsonObject> WithNested(JsonObject? map, int depth) =>
        map == null || depth > MaxDepth ? [] : s_nestedKeys.SelectMany(key => WithNested(AsMap(map[key]), depth + 1)).Prepend(map);

    /// <summary>A nested map may come as text.</summary>
    static JsonObject? AsMap(JsonNode? value)
    {
        // An object is returned as it is; an array or null gives null. Only plain values go on to
        // be parsed as text.
        if (value is not JsonValue) return value as JsonObject;
        try { return value.ToString().TrimStart().StartsWith('{') ? JsonNode.Parse(value.ToString()) as JsonObject : null; }
        catch (JsonException) { return null; }
    }
}
