using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Core.Shop;

/// <summary>Reads the offers' document member by member, so that one bad value doesn't invalidate the rest.</summary>
static class EgoConfigReader
{
    const string Source = Egos.ConfigKey;

    static readonly JsonSerializerOptions s_values = new() { NumberHandling = JsonNumberHandling.AllowReadingFromString };
    static readonly JsonNodeOptions s_nodes = new() { PropertyNameCaseInsensitive = true };

    /// <summary>Null if the text is blank or malformed.</summary>
    public static EgoConfigDto? Parse(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return null;
        try
        {
            if (JsonNode.Parse(text, s_nodes) is JsonObject root)
                return new EgoConfigDto(Value<bool>(root["enabled"]), ListOf(root["offers"], ReadOffer));
            Log.Error($"[EGO] {Source} is not a JSON object — ignored.");
        }
        catch (Exception exception) when (exception is JsonException or ArgumentException)
        {
            Log.Error($"[EGO] Failed to parse {Source}: {exception.Message}");
        }

        return null;
    }

    static EgoDto ReadOffer(JsonObject node)
    {
        var offer = new EgoDto
        {
            Sku = TextOf(node["sku"]),
            Title = TextOf(node["title"]),
            Style = TextOf(node["style"]),
            Badge = TextOf(node["badge"]),
            PriceUsd = Value<float>(node["price_usd"]),
            MinLevel = Value<int>(node["min_level"]),
            MinInstallDays = Value<int>(node["min_install_days"]),
            MaxInstallDays = Value<int>(node["max_install_days"]),
            NonPayersOnly = Value<bool>(node["non_payers_only"]),
            PayersOnly = Value<bool>(node["payers_only"]),
            OneTime = Value<bool>(node["one_time"]),
            Rewards = ListOf(node["rewards"], static item => new EgoRewardDto(TextOf(item["id"]), Value<long>(item["amount"]))),
        };
        if (!offer.IsValid) Log.Warning($"[EGO] {Source}: an offer without a sku is ignored.");
        return offer;
    }

    static string TextOf(JsonNode? node) => Value<string>(node) ?? "";

    static T? Value<T>(JsonNode? node)
    {
        try
        {
            return node != null ? node.Deserialize<T>(s_values) : default;
        }
        catch (JsonException exception)
        {
            Skip(node!, exception.Message);
            return default;
        }
    }

    static List<T> ListOf<T>(JsonNode? node, Func<JsonObject, T> read)
    {
        var items = new List<T>();
        if (node is not (null or JsonArray)) Skip(node, "A list was expected.");
        foreach (var item in node as JsonArray ?? [])
        {
            if (item is JsonObject members) items.Add(read(members));
            else if (item != null) Skip(item, "An object was expected.");
        }

        return items;
    }

    static void Skip(JsonNode node, string reason) => Log.Warning($"[EGO] {Source}: skipped '{node.GetPath()}': {reason}");
}

/// <summary>The settings document of the level-end offers, which stand in the order of their pages.</summary>
public sealed record EgoConfigDto(bool Enabled, List<EgoDto> Offers)
{
    public bool HasValidOffer => Offers.Exists(static offer => offer.IsValid);

    public EgoDto? Find(string? sku) => Offers.Find(offer => offer.IsValid && offer.Sku == sku);
}
