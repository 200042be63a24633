using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Driver;

/// <summary>A part of the game's state that scripts can query, by paths such as "player.coins".</summary>
static class Topic
{
    static readonly Dictionary<string, (MethodInfo Method, TopicAttribute Attribute)> s_all =
        MarkedMethods.Find<TopicAttribute>().OrderBy(found => found.Attribute.Name, StringComparer.Ordinal)
            .ToDictionary(found => found.Attribute.Name);

    static readonly JsonSerializerOptions s_options = new(JsonSerializerOptions.Default)
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        Converters = { new JsonStringEnumConverter(JsonNamingPolicy.CamelCase) },
    };

    public static string Help => string.Join('\n', s_all.Select(topic => $"{topic.Key,-32} {topic.Value.Attribute.Help}"));

    /// <summary>All topics that aren't on request only, as one line of JSON.</summary>
    public static string Summary(Session session) => ToJson(new JsonObject(
        s_all.Where(topic => !topic.Value.Attribute.OnRequest)
            .Select(topic => KeyValuePair.Create(topic.Key, Read(session, topic.Key)))));

    public static JsonNode? Read(Session session, string path)
    {
        string[] parts = path.Split('.', 2);
        if (!s_all.TryGetValue(parts[0], out var topic))
            throw new ScriptException($"there is no topic \"{parts[0]}\". Known are:\n{Help}");
        object[] arguments = topic.Method.GetParameters().Length == 0 ? [] : [session];
        object? value = topic.Method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);
        var node = JsonSerializer.SerializeToNode(value, s_options);
        return parts.Length == 1 ? node : Find(node, parts[1], isOpen: value is System.Collections.IDictionary);
    }

    public static string ToJson(JsonNode? node) => node?.ToJsonString(s_options) ?? "null";

    /// <param name="isOpen">True if the key may be missing; otherwise an unknown key is an error in the script.</param>
    static JsonNode? Find(JsonNode? node, string path, bool isOpen)
    {
        if (node == null) return null;
        if (node is JsonObject whole && whole.TryGetPropertyValue(path, out var value)) return value;
        string[] parts = path.Split('.', 2);
        var inner = node switch
        {
            JsonArray list when parts[0] == "count" => list.Count,
            JsonArray list when int.TryParse(parts[0], out int index) => list.ElementAtOrDefault(index),
            JsonObject members when isOpen || members.ContainsKey(parts[0]) => members[parts[0]],
            _ => throw new ScriptException($"there is no \"{parts[0]}\" in {ToJson(node)}."),
        };
        return parts.Length == 1 ? inner : Find(inner, parts[1], isOpen: false);
    }
}
