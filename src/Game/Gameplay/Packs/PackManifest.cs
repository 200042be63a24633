using System.Text.Json;
using DorvoBrumo.Backend;

namespace Core.Gameplay;

/// <summary>Reads the server's list of level packs, one per build of the game, and finds what it says for this one.</summary>
static class PackManifest
{
    const string ManifestKey = "remote_level_manifest_android";

    public static ManifestPlan Read()
    {
        string? text = Config.Get<string>(ManifestKey);
        if (string.IsNullOrEmpty(text))
        {
            bool isActivated = !string.IsNullOrEmpty(BackendService.Instance.RemoteConfig.Version);
            Log.Message($"[RemoteLevels] no manifest at '{ManifestKey}'"
                + (isActivated ? "" : " and no activated config — last decision stands"));
            return new ManifestPlan(isActivated ? ManifestPlanKind.Retire : ManifestPlanKind.Ignore);
        }

        try
        {
            using var manifest = JsonDocument.Parse(text);
            if (manifest.RootElement.ValueKind == JsonValueKind.Array) return ReadEntries(manifest.RootElement);
            Log.Warning("[RemoteLevels] manifest is not a JSON array — ignored");
        }
        catch (Exception e) when (e is JsonException or FormatException)
        {
            Log.Warning("[RemoteLevels] manifest JSON malformed — ignored, last valid manifest decision stands");
        }

        return new ManifestPlan(ManifestPlanKind.Ignore);
    }

    static ManifestPlan ReadEntries(JsonElement entries)
    {
        ManifestPlan? plan = null;
        int ownBuild = RemoteLevels.ClientBuild, highestOther = -1;
        bool hasOwn = false, hasAny = false;
        foreach (var entry in entries.EnumerateArray())
        {
            if (entry.ValueKind != JsonValueKind.Object || !entry.TryGetProperty("buildNumber", out var number)
                || number.ValueKind != JsonValueKind.Number) continue;
            int build = number.GetInt32();
            hasAny = true;
            if (build != ownBuild) highestOther = Math.Max(highestOther, build);
            else
            {
                hasOwn = true;
                if (plan == null) plan = ReadEntry(entry);
                else
                    Log.Warning(
                        $"[RemoteLevels] manifest has MULTIPLE entries for build {ownBuild} — "
                        + "using the first; replace entries, don't append");
            }
        }

        if (plan is { Url.Length: > 0, Sha.Length: > 0, SizeBytes: >= 1 and <= PackDownload.MaxPackBytes }) return plan;
        if (hasOwn)
        {
            Log.Warning($"[RemoteLevels] manifest entry for build {ownBuild} is malformed (url/sha256/sizeBytes range) — "
                + "keeping current levels");
            return new ManifestPlan(ManifestPlanKind.KeepLastValid);
        }

        if (!hasAny) Log.Message("[RemoteLevels] manifest empty — no content for any build");
        else if (ownBuild >= highestOther)
            Log.Message($"[RemoteLevels] no entry for build {ownBuild}; manifest targets older builds only");
        else
            Log.Message(
                $"[RemoteLevels] no entry for build {ownBuild}; newer content exists (up to build {highestOther}) — "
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
}
