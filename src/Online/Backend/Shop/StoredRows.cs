using System.Text.Json;
using System.Text.Json.Nodes;

namespace DorvoBrumo.Backend;

/// <summary>
/// Lists in <see cref="ShopPurchaseState"/>, as JSON arrays of objects. A member of the wrong kind reads as missing.
/// </summary>
static class StoredRows
{
    /// <param name="warning">Logged with the cause when the text is damaged; the rows before the damage are kept.</param>
    /// <param name="read">Returns null for a row that is to be dropped.</param>
    public static List<T> Read<T>(string key, string warning, Func<JsonObject, T?> read) where T : class
    {
        List<T> rows = [];
        string text = ShopPurchaseState.Read(key);
        if (text.Length == 0) return rows;
        try
        {
            foreach (var node in JsonNode.Parse(text) as JsonArray ?? [])
            {
                if (node != null && read(node.AsObject()) is { } row) rows.Add(row);
            }
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException or ArgumentException)
        {
            Log.Warning(warning + e.Message);
        }

        return rows;
    }

    /// <inheritdoc cref="ShopPurchaseState.Write"/>
    public static bool Write<T>(string key, List<T> rows, Func<T, JsonObject> write) =>
        ShopPurchaseState.Write(key, rows.Count == 0 ? "" : new JsonArray([.. rows.Select(write)]).ToJsonString());

    public static bool IsOlder(long unixSeconds, TimeSpan maxAge) => TimeUtility.UnixSeconds - unixSeconds > maxAge.TotalSeconds;

    public static string? Str(this JsonObject row, string name) => AsText(row[name]);

    public static string? AsText(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : null;

    public static int Int(this JsonObject row, string name, int fallback = 0) =>
        row[name] is JsonValue value && value.TryGetValue(out int number) ? number : fallback;

    public static long Long(this JsonObject row, string name) =>
        row[name] is JsonValue value && value.TryGetValue(out long number) ? number : 0;
}
