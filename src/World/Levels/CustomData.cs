using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Core.Gameplay;

/// <summary>
/// Reads the custom data of a level's entities. A missing key, a value of another type and a number outside the float range all
/// give the fallback: a level from outside can't break an entity.
/// </summary>
public static class CustomData
{
    public static float ReadFloat(this JsonObject data, string key, float fallback) => ToFloat(data[key], fallback);

    public static float ToFloat(JsonNode? node, float fallback)
    {
        if (node is not JsonValue value || value.GetValueKind() != JsonValueKind.Number) return fallback;
        float number = value.TryGetValue(out double exact) ? (float)exact
            : value.TryGetValue(out float narrow) ? narrow : value.GetValue<int>();
        return float.IsFinite(number) ? number : fallback;
    }

    public static bool ReadBool(this JsonObject data, string key, bool fallback) => data[key]?.GetValueKind() switch
    {
        JsonValueKind.True => true,
        JsonValueKind.False => false,
        _ => fallback,
    };

    public static string? ReadText(this JsonObject data, string key) =>
        data[key]?.GetValueKind() == JsonValueKind.String ? data[key]!.GetValue<string>() : null;

    /// <summary>A missing component keeps the fallback's.</summary>
    public static Vector3 ReadVector(this JsonObject data, string key, Vector3 fallback) => data[key] is JsonObject vector
        ? new Vector3(vector.ReadFloat("x", fallback.X), vector.ReadFloat("y", fallback.Y), vector.ReadFloat("z", fallback.Z))
        : fallback;

    public static JsonObject ToJson(this Vector3 vector) => new() { ["x"] = vector.X, ["y"] = vector.Y, ["z"] = vector.Z };
}
