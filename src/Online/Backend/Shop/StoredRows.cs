using System.Text.Json;
using System.Text.Json.Serialization;

namespace DorvoBrumo.Backend;

/// <summary>Lists in <see cref="ShopPurchaseState"/>, as JSON.</summary>
static class StoredRows
{
    static readonly JsonSerializerOptions s_format = new() { DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull };

    /// <param name="warning">Logged with the cause when the text is damaged.</param>
    public static List<T> Read<T>(string key, string warning)
    {
        string text = ShopPurchaseState.Read(key);
        try { return text.Length > 0 ? JsonSerializer.Deserialize<List<T>>(text, s_format)! : []; }
        catch (JsonException exception)
        {
            Log.Warning(warning + exception.Message);
            return [];
        }
    }

    /// <inheritdoc cref="ShopPurchaseState.Write"/>
    public static bool Write<T>(string key, List<T> rows) =>
        ShopPurchaseState.Write(key, rows.Count == 0 ? "" : JsonSerializer.Serialize(rows, s_format));

    public static bool IsOlder(long unixSeconds, TimeSpan maxAge) => TimeUtility.UnixSeconds - unixSeconds > maxAge.TotalSeconds;
}
