using Core.Options;

namespace Core.LiveOps;

/// <summary>The rows that most events and offers have in the options panel. What is left out gets no row.</summary>
/// <param name="Prefix">The prefix of the rows' names, such as "Dart_Night".</param>
public sealed record LiveOpsRows<T>(string Prefix) where T : Service<T>, ILiveOpsFeature
{
    /// <summary>What the status row says after "LIVE — " while a round runs.</summary>
    public Func<T, string>? Live { get; init; }

    public Func<T, bool>? HasResults { get; init; }

    public string StatusLabel { get; init; } = "Status";

    public Action<T>? Reset { get; init; }

    public string ResetName { get; init; } = $"Reset_{Prefix}_Event";

    public Action<T>? EndNow { get; init; }

    public string EndNowName { get; init; } = $"End_{Prefix}_Event_Now";

    public DebugWindow? Window { get; init; }

    public (string Switch, string Minutes) WindowNames { get; init; } = ($"{Prefix}_Debug_Window", $"{Prefix}_Window_Minutes");

    public bool HasCooldown { get; init; }

    /// <summary>The settings that a new round would start with.</summary>
    public Func<LiveOpsSettings>? Settings { get; init; }

    public Func<string>? SourceSuffix { get; init; }

    public Action? Reload { get; init; }

    /// <summary>Null without a round.</summary>
    public Func<T, int?>? RunningVersion { get; init; }

    public IEnumerable<OptionRow> Build()
    {
        if (Live != null) yield return OptionRow.Value($"{Prefix}_Status", StatusLabel, Status) with { Sort = -10 };
        if (Reset != null) yield return Button(ResetName, Reset);
        if (EndNow != null) yield return Button(EndNowName, EndNow);
        if (Window is { } w)
        {
            yield return Value(WindowNames.Switch, () => w.UseDebugDuration, on => w.UseDebugDuration = on);
            yield return Value(WindowNames.Minutes, () => w.DebugDurationMinutes, minutes => w.DebugDurationMinutes = minutes);
            if (HasCooldown)
                yield return Value($"{Prefix}_Cooldown_Minutes", () => w.DebugCooldownMinutes, n => w.DebugCooldownMinutes = n);
        }

        if (Reload != null) yield return OptionRow.Button($"{Prefix}_Config_Reload", "Config Reload", Reload) with { Sort = 20 };
        if (Settings == null) yield break;
        yield return OptionRow.Value($"{Prefix}_Config_Source", "Config Source", Source) with { Sort = 21 };
        yield return OptionRow.Value($"{Prefix}_Config_Version", "Config Version (next / running)", Versions) with { Sort = 22 };
    }

    static OptionRow Value<TValue>(string name, Func<TValue> get, Action<TValue> set) =>
        OptionRow.Value(name, name.Replace('_', ' '), get, set);

    static OptionRow Button(string name, Action<T> press) =>
        OptionRow.Button(name, name.Replace('_', ' '), () => press(Service<T>.Instance));

    string Status()
    {
        var feature = Service<T>.Instance;
        if (!feature.IsFeatureEnabled) return "feature disabled";
        if (!feature.IsUnlocked) return $"locked — unlocks at level {feature.UnlockLevel}";
        if (feature.HasActiveEvent) return "LIVE — " + Live!(feature);
        return HasResults?.Invoke(feature) == true ? "ended — results pending" : "no event";
    }

    string Source() => $"{Settings!().Source}{(Settings().WasRemoteRejected ? " (remote rejected)" : "")}{SourceSuffix?.Invoke()}";

    string Versions()
    {
        int? running = RunningVersion?.Invoke(Service<T>.Instance);
        return $"v{Settings!().ContentVersion} / {(running != null ? $"v{running}" : "-")}";
    }
}
