using System.Text.Json;
using DorvoBrumo.Backend;
using Engine.Device;

namespace Core.Gameplay;

/// <summary>Reads the server's list of level packs, one per build of the game, and keeps what it says for this one.</summary>
public static partial class RemoteLevels
{
    const string ManifestKey = "remote_level_manifest_android";

    /// <summary>The last pack wanted in this run of the game.</summary>
    static ManifestPlan? s_lastTargetPlan;

    static ManifestPlan ReadManifestPlan()
    {
        string? text = Config.Get<string>(ManifestKey);
        if (string.IsNullOrEmpty(text))
        {
            bool isActivated = !string.IsNullOrEmpty(BackendService.Instance.RemoteConfig.Version);
            LogInfo($"no manifest at '{ManifestKey}'{(isActivated ? "" : " and no activated config — last decision stands")}");
            return new ManifestPlan(isActivated ? ManifestPlanKind.Retire : ManifestPlanKind.Ignore);
        }

        try
        {
            using var manifest = JsonDocument.Parse(text);
            if (manifest.RootElement.ValueKind == JsonValueKind.Array) return ReadEntries(manifest.RootElement);
            Warn("manifest is not a JSON array — ignored");
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            Warn("manifest JSON malformed — ignored, last valid manifest decision stands");
        }

        return new ManifestPlan(ManifestPlanKind.Ignore);
    }

    static ManifestPlan ReadEntries(JsonElement entries)
    {
        ManifestPlan? plan = null;
        int highestOther = -1;
        bool hasOwn = false, hasAny = false;
        foreach (var entry in entries.EnumerateArray())
        {
            if (entry.ValueKind != JsonValueKind.Object || !entry.TryGetProperty("buildNumber", out var number)
                || number.ValueKind != JsonValueKind.Number) continue;
            int build = number.GetInt32();
            hasAny = true;
            if (build != ClientBuild) highestOther = Math.Max(highestOther, build);
            else
            {
                hasOwn = true;
                if (plan == null) plan = ReadEntry(entry);
                else
                    Warn(
                        $"manifest has MULTIPLE entries for build {ClientBuild} — "
                        + "using the first; replace entries, don't append");
            }
        }

        if (plan is { Url.Length: > 0, Sha.Length: > 0, SizeBytes: >= 1 and <= MaxPackBytes }) return plan;
        if (hasOwn)
        {
            Warn($"manifest entry for build {ClientBuild} is malformed (url/sha256/sizeBytes range) — keeping current levels");
            return new ManifestPlan(ManifestPlanKind.KeepLastValid);
        }

        if (!hasAny) LogInfo("manifest empty — no content for any build");
        else if (ClientBuild >= highestOther) LogInfo($"no entry for build {ClientBuild}; manifest targets older builds only");
        else
            LogInfo(
                $"no entry for build {ClientBuild}; newer content exists (up to build {highestOther}) — "
                + "OLD client, update the app");
        return new ManifestPlan(ManifestPlanKind.Retire);
    }

    /// <summary>Null if the entry is not complete.</summary>
    static ManifestPlan? ReadEntry(JsonElement entry)
    {
        if (TextOf("url") is not { } url || TextOf("sha256") is not { } sha) return null;
        if (!entry.TryGetProperty("sizeBytes", out var size) || size.ValueKind != JsonValueKind.Number) return null;
        if (!size.TryGetInt32(out int bytes)) return null;
        return new ManifestPlan(ManifestPlanKind.Target)
        {
            Url = url,
            Sha = sha.Trim().ToLowerInvariant(),
            SizeBytes = bytes,
            Name = TextOf("name"),
        };

        string? TextOf(string name) =>
            entry.TryGetProperty(name, out var value) && value.ValueKind == JsonValueKind.String ? value.GetString() : null;
    }

    static void PersistManifestPlan(ManifestPlan plan)
    {
        switch (plan.Kind)
        {
            case ManifestPlanKind.KeepLastValid:
                string? last = FirstOf(Preferences.GetText(LastTargetKey), CommittedSha(StagedDir), CommittedSha(CurrentDir));
                PersistDesiredIntent(last != null ? TargetIntent(last) : null, last);
                CancelRetirePending("manifest targets this build again (malformed entry)");
                break;
            case ManifestPlanKind.Retire:
                PersistDesiredIntent(RetireIntent, null);
                MarkRetirePending("manifest no longer targets this build");
                break;
            case ManifestPlanKind.Target:
                s_lastTargetPlan = plan;
                PersistDesiredIntent(TargetIntent(plan.Sha), plan.Sha);
                PersistPackName(plan.Sha, plan.Name);
                CancelRetirePending("manifest targets this build again");
                if (!IsSame(CommittedSha(StagedDir), plan.Sha)) TryDelete(StagedDir);
                break;
        }
    }

    static string? FirstOf(params ReadOnlySpan<string?> texts)
    {
        foreach (string? text in texts)
        {
            if (!string.IsNullOrEmpty(text)) return text;
        }

        return null;
    }
}
