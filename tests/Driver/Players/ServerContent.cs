using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;
using Core.Economy;
using Core.LiveOps;
using Core.Shop;
using Core.Shop.Data;
using Engine.Content;
using Engine.Maths;
using Engine.Objects;
using Foundation;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Driver;

/// <summary>
/// Writes what a careless server could send: each feature's shipped document and the shipped shop, changed at random. Documents are
/// found among the members of the game's classes, so a new feature's is among them.
/// </summary>
sealed class ServerContent(Rng random)
{
    /// <summary>In each reward of a document.</summary>
    const string AmountMember = "a";

    /// <summary>Far more entries than any screen was made for.</summary>
    const int HugeCount = 300;

    static readonly JsonSerializerOptions s_format = new()
    {
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver(),
    };

    /// <summary>What numbers mean, by the end of their name, and how many there are.</summary>
    static readonly (string Ending, int Count)[] s_units = [("day", 7), ("hour", 24), ("minute", 60), ("level", 150), ("s", 3000)];

    readonly SortedList<string, Type> m_documents = FindDocuments();

    public string AnyKey() => m_documents.Keys[random.Below(m_documents.Count)];

    public string WriteDocument(string key)
    {
        var type = m_documents[key];
        var document = ReadShipped(key, type);
        foreach (var member in MembersOf(type).Where(member => !document.ContainsKey(member.Name) && random.Chance(0.15f)))
            document[member.Name] = Invent(member.PropertyType, member.Name, place: 0);
        for (int i = random.Range(0, 4); i > 0; i--) Change(document);
        string text = document.ToJsonString();
        return random.Chance(0.05f) ? text[..random.Range(1, text.Length)] : text;
    }

    /// <summary>Some of the shipped products, at other prices and in several steps.</summary>
    public string WriteShop() => JsonSerializer.Serialize(new GetShopResponseDto
    {
        ShopVersion = $"{random.Below(1000)}",
        Offers = ShopProductRegistrar.Rows.FindAll(row => row.ShowInList && random.Chance(0.7f)).ConvertAll(row => new ShopOfferDto
        {
            OfferId = row.ProductId,
            Tags = [row.IsSpecialOffer ? ShopController.BundleTag : ShopController.GoldTag],
            MaxPurchases = random.Below(3),
            ExpiresAfterSeconds = random.Chance(0.2f) ? random.Range(1, 600) : 0,
            Steps = [.. "abc"[..random.Range(1, 4)].Select(step => new ShopStepDto
            {
                Sku = $"{row.ProductId}_{step}",
                PriceUsdCents = random.Range(1, 200) * 50 - 1,
                Rewards = [.. ShopProductRegistrar.ToRecord(Reward.ToRewards(row.Rewards)).Select(Vary)],
            })],
        }),
    });

    ShopRewardDto Vary(IAPReward reward) => new() { Id = reward.Type ?? "", Amount = reward.Amount * random.Range(4, 12) / 4 };

    static SortedList<string, Type> FindDocuments()
    {
        var documents = new SortedList<string, Type>(StringComparer.Ordinal) { [Egos.ConfigKey] = typeof(EgoConfigDto) };
        var values = GameTypes.All.Where(static type => !type.ContainsGenericParameters)
            .SelectMany(static type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic))
            .Where(static member => IsDocument(member.FieldType.GetElementType() ?? member.FieldType))
            .Select(static member => member.GetValue(null)!);
        foreach (object document in values.SelectMany(static value => value as object[] ?? [value]))
        {
            var key = document.GetType().GetProperty(nameof(LiveOpsDocument<object>.Key))!;
            documents[(string)key.GetValue(document)!] = document.GetType().GenericTypeArguments[0];
        }

        return documents;
    }

    static bool IsDocument(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(LiveOpsDocument<>);

    /// <summary>That of an authored asset, else the setting as it is.</summary>
    static JsonObject ReadShipped(string key, Type type)
    {
        object? document = key == Egos.ConfigKey ? Egos.Builtin : AuthoredFiles.Loaded<DataAsset>()
            .Select(static asset => asset.GetType().GetProperty("Document")?.GetValue(asset)).FirstOrDefault(type.IsInstanceOfType);
        if (document != null) return JsonSerializer.SerializeToNode(document, type, s_format)!.AsObject();
        try { return JsonNode.Parse(Config.Get(key, "{}")!) as JsonObject ?? []; }
        catch (JsonException) { return []; }
    }

    static IEnumerable<JsonPropertyInfo> MembersOf(Type type) =>
        s_format.GetTypeInfo(type).Properties.Where(static member => member.Set != null);

    static IEnumerable<JsonNode> NodesIn(JsonNode? node)
    {
        var below = node switch
        {
            JsonObject members => members.Select(static member => member.Value),
            JsonArray items => items,
            _ => [],
        };
        return below.OfType<JsonNode>().SelectMany(static inner => NodesIn(inner).Prepend(inner));
    }

    static double NumberIn(JsonNode number) => double.Parse(number.ToJsonString(), CultureInfo.InvariantCulture);

    /// <summary>A value as it could stand there; in a list, its numbers rise with the place.</summary>
    JsonNode? Invent(Type type, string name, int place)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type == typeof(bool)) return random.Coin;
        if (type == typeof(string)) return random.Any(ShopProductRegistrar.Rows).ProductId;
        if (type == typeof(LiveOpsRewardDto)) return InventReward();
        if (type.IsPrimitive || type.IsEnum) return InventNumber(name, place);
        if (type.IsAssignableTo(typeof(IDictionary))) return new JsonObject();
        if (!type.IsAssignableTo(typeof(IEnumerable)))
            return new JsonObject(MembersOf(type).Select(
                member => KeyValuePair.Create(member.Name, Invent(member.PropertyType, member.Name, place))));
        var item = type.GetElementType() ?? type.GenericTypeArguments[0];
        return new JsonArray([.. Enumerable.Range(0, random.Range(1, 12)).Select(index => Invent(item, name, index))]);
    }

    JsonNode? InventReward()
    {
        var types = Enum.GetValues<GameResourceType>();
        return JsonSerializer.SerializeToNode(new LiveOpsRewardDto(random.Any(types), random.Range(1, 500)));
    }

    int InventNumber(string name, int place)
    {
        int count = s_units.FirstOrDefault(unit => name.EndsWith(unit.Ending, StringComparison.Ordinal)).Count;
        return count > 0 ? (int)MathF.Pow(count, random.Value) % count : 3 * place + random.Range(1, 4);
    }

    /// <summary>One value or entry, anywhere in the document.</summary>
    void Change(JsonObject document)
    {
        var nodes = NodesIn(document).ToList();
        if (nodes.Count == 0) return;
        var node = random.Any(nodes);
        if (node is JsonArray { Count: > 0 } list) Resize(list);
        else if (node.Parent is JsonArray around && around.Count > FewestIn(around) && random.Coin) around.Remove(node);
        else if (node.GetValueKind() is JsonValueKind.True or JsonValueKind.False) node.ReplaceWith(!node.GetValue<bool>());
        else if (node.GetValueKind() == JsonValueKind.Number) node.ReplaceWith(ChangeNumber(node));
    }

    /// <summary>The server may send a chest without rewards, but the watcher would take them for lost.</summary>
    static int FewestIn(JsonArray list) => list[0] is JsonObject entry && entry.ContainsKey(AmountMember) ? 1 : 0;

    /// <summary>New entries copy the last one, with higher numbers, as the steps of a ladder must have them.</summary>
    void Resize(JsonArray list)
    {
        int count = random.Chance(0.05f) ? HugeCount : random.Range(FewestIn(list), list.Count + 4);
        while (list.Count > count) list.RemoveAt(list.Count - 1);
        while (list.Count < count)
        {
            var next = list[^1]?.DeepClone();
            foreach (var number in (next as JsonObject ?? []).Select(static member => member.Value).OfType<JsonValue>().ToArray())
            {
                if (number.GetValueKind() == JsonValueKind.Number) number.ReplaceWith((long)(NumberIn(number) * 1.3) + 1);
            }

            list.Add(next);
        }
    }

    long ChangeNumber(JsonNode number) => random.Chance(0.1f)
        ? random.Any([-1, 0, int.MaxValue])
        : (long)Math.Ceiling(NumberIn(number) * random.Range(0.2f, 3f));
}
