using System.Globalization;
using System.Text.Json;

namespace DorvoBrumo.Ads;

/// <summary>
/// Some networks lose their reward callback. A player who has watched one of their ads for long enough is paid anyway.
/// </summary>
public sealed record FallbackGrant(string[] Networks, double Seconds)
{
    const double DefaultSeconds = 40;

    static readonly FallbackGrant s_off = new([], DefaultSeconds);

    /// <param name="json">Such as {"networks": ["Name"], "sec": 30}.</param>
    public static FallbackGrant Parse(string? json)
    {
        if (string.IsNullOrWhiteSpace(json)) return s_off;
        try
        {
            var root = JsonElement.Parse(json);
            return root.ValueKind == JsonValueKind.Object ? new(ReadNetworks(root), ReadSeconds(root)) : s_off;
        }
        catch (JsonException exception)
        {
            Log.Warning(
                $"[AppLovinMaxService] rewarded_fallback_grant is not valid JSON; fallback grant off ({exception.Message})");
            return s_off;
        }
    }

    public bool Applies(string network, double watchedSeconds) =>
        watchedSeconds >= Seconds && Networks.Contains(network, StringComparer.OrdinalIgnoreCase);

    static string[] ReadNetworks(JsonElement root) =>
        root.TryGetProperty("networks", out var list) && list.ValueKind == JsonValueKind.Array
        ? [.. list.EnumerateArray().Where(each => each.ValueKind == JsonValueKind.String)
            .Select(each => each.GetString()!.Trim()).Where(name => name.Length > 0)]
        : [];

    static double ReadSeconds(JsonElement root) =>
        root.TryGetProperty("sec", out var value)
        && double.TryParse(value.ToString(), NumberStyles.Float, CultureInfo.InvariantCulture, out double seconds)
        && double.IsFinite(seconds) && seconds >= 0 ? seconds : DefaultSeconds;
}
