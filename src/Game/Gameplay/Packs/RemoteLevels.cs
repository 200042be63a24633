using System.Globalization;
using System.Text.Json;
using DorvoBrumo.Backend;
using DorvoBrumo.Retention;
using Engine.Device;

namespace Core.Gameplay;

/// <summary>
/// Level packs: levels downloaded after release. A pack is downloaded and checked while the player plays, waits as the staged
/// one, and takes the place of the current one when an attempt ends or the game starts.
/// </summary>
public static class RemoteLevels
{
    const string CacheBuildKey = "rlp_cache_build";
    const float DeferralSeconds = 2;

    /// <summary>The plan being carried out.</summary>
    static ManifestPlan? s_runningPlan;

    /// <summary>What to do when the present download has ended.</summary>
    static ManifestPlan? s_queuedPlan;

    /// <summary>The last pack wanted in this run of the game.</summary>
    static ManifestPlan? s_lastTargetPlan;

    /// <summary>The download is deferred until level 2, so that it doesn't disturb a new player's start.</summary>
    static bool s_deferredToLevel2;

    static int s_bootCount;
    static BackendRemoteConfig? s_hooked;

    /// <summary>A download is under way.</summary>
    public static bool IsUpdating => s_runningPlan != null;

    internal static int ClientBuild => BuildParameters.Instance.BuildNumberInt;

    public static bool UpdatePending() => PackFolders.IsCommitted(PackFolders.Staged);

    /// <summary>Called once the first scene is there, before any level is loaded.</summary>
    public static void Boot()
    {
        WantedPack.ResetRetiring();
        s_deferredToLevel2 = false;
        s_runningPlan = s_queuedPlan = s_lastTargetPlan = null;
        s_bootCount++;
        _ = LevelSource.Root;
        if (RetentionAnalyticsService.IsFirstLaunch)
        {
            s_deferredToLevel2 = true;
            Log.Message("[RemoteLevels] first launch — pack check deferred until level 2 starts");
            return;
        }

        FollowSettings();
    }

    public static void OnLevelStarted(int level)
    {
        if (level < 2 || !s_deferredToLevel2) return;
        s_deferredToLevel2 = false;
        Log.Message($"[RemoteLevels] first launch: level {level} started — pack check in 2 s");
        StartDeferred().Forget();
    }

    static async Promise StartDeferred()
    {
        int boot = s_bootCount;
        await Promise.Wait(DeferralSeconds);
        if (boot == s_bootCount) FollowSettings();
    }

    /// <summary>Looks for a new pack whenever settings come from the server.</summary>
    static void FollowSettings()
    {
        var config = BackendService.Instance.RemoteConfig;
        if (config == s_hooked) return;
        s_hooked = config;
        config.Applied += Recheck;
        config.Ready += Recheck;
    }

    static void Recheck()
    {
        var plan = PackManifest.Read();
        if (plan.Kind == ManifestPlanKind.Target) s_lastTargetPlan = plan;
        WantedPack.Remember(plan);
        if (s_runningPlan == null)
        {
            StartRun(plan).Forget();
            return;
        }

        if (plan.Kind == ManifestPlanKind.Ignore) return;
        var next = plan.Kind == ManifestPlanKind.KeepLastValid ? s_lastTargetPlan : plan;
        s_queuedPlan = next == s_runningPlan ? null : next;
    }

    /// <summary>One pack is fetched at a time.</summary>
    static async Promise StartRun(ManifestPlan plan)
    {
        int boot = s_bootCount;
        s_runningPlan = plan;
        while (s_runningPlan != null && boot == s_bootCount)
        {
            await PackDownload.RunAsync(s_runningPlan);
            if (boot == s_bootCount) (s_runningPlan, s_queuedPlan) = (s_queuedPlan, null);
        }
    }

    /// <summary>
    /// Decides at the start which levels this run of the game plays: the folder of a pack, or null for the levels that ship with
    /// the game.
    /// </summary>
    internal static string? ResolveDiskRoot()
    {
        try
        {
            if (Preferences.GetInt(CacheBuildKey) != ClientBuild)
            {
                DiscardAllPacks();
                return UseBuiltIn();
            }

            if (WantedPack.Sha != null) WantedPack.ForgetStoredRetiring();
            if (WantedPack.IsNone || (WantedPack.Sha == null && WantedPack.IsRetireStored))
            {
                DeletePacks();
                PackFolders.SweepOrphans();
                Log.Message("[RemoteLevels] persisted retire from last session — cleared downloaded packs, "
                    + "active source: built-in levels");
                return null;
            }

            PackFolders.SweepOrphans();
            SettleStaged();
            return PickCurrent();
        }
        catch (Exception e)
        {
            Log.Warning("[RemoteLevels] resolve failed: " + e.Message);
            return null;
        }
    }

    /// <summary>Discards all packs: they are valid only for the build that downloaded them.</summary>
    static void DiscardAllPacks()
    {
        if (Directory.Exists(PackFolders.Root))
        {
            PackFolders.TryDelete(PackFolders.Root);
            Log.Message($"[RemoteLevels] build changed ({Preferences.GetInt(CacheBuildKey)} → {ClientBuild}) — "
                + "cleared downloaded cache");
        }

        if (PackFolders.HasPack)
        {
            Log.Warning("[RemoteLevels] cache wipe incomplete — will retry next launch");
            return;
        }

        Preferences.SetInt(CacheBuildKey, ClientBuild);
        WantedPack.ForgetAll();
        Preferences.Save();
    }

    /// <summary>The staged pack becomes the current one, if it is still the one that is wanted.</summary>
    static void SettleStaged()
    {
        if (!PackFolders.IsCommitted(PackFolders.Staged))
        {
            PackFolders.TryDelete(PackFolders.Staged);
            return;
        }

        string? staged = PackFolders.ShaOf(PackFolders.Staged);
        if (WantedPack.Sha is { } wanted && !PackFile.IsSameHash(wanted, staged))
        {
            PackFolders.TryDelete(PackFolders.Staged);
            Log.Warning($"[RemoteLevels] discarding superseded staged pack {PackFile.ShortHash(staged)}; "
                + $"latest target is {PackFile.ShortHash(wanted)}");
            return;
        }

        PackFolders.TryDelete(PackFolders.Current);
        try { Directory.Move(PackFolders.Staged, PackFolders.Current); }
        catch (Exception e)
        {
            Log.Warning("[RemoteLevels] promote failed: " + e.Message);
            PackFolders.TryDelete(PackFolders.Staged);
        }
    }

    static string? PickCurrent()
    {
        if (!PackFolders.IsCommitted(PackFolders.Current))
        {
            PackFolders.TryDelete(PackFolders.Current);
            return UseBuiltIn();
        }

        string? sha = PackFolders.ShaOf(PackFolders.Current);
        if (PackFile.IsSameHash(sha, WantedPack.QuarantinedSha))
        {
            PackFolders.TryDelete(PackFolders.Current);
            Log.Message($"[RemoteLevels] active pack {PackFile.ShortHash(sha)} is quarantined — using built-in levels");
            return null;
        }

        Log.Message("[RemoteLevels] active source: downloaded pack " + PackFile.ShortHash(sha));
        return PackFolders.Current;
    }

    static string? UseBuiltIn()
    {
        Log.Message("[RemoteLevels] active source: built-in levels");
        return null;
    }

    static void DeletePacks()
    {
        PackFolders.TryDelete(PackFolders.Staged);
        PackFolders.TryDelete(PackFolders.Current);
        if (!PackFolders.HasPack) WantedPack.ForgetStoredRetiring();
    }

    /// <summary>Called between attempts: activates the staged pack, or retires the current one.</summary>
    public static void ApplyPending()
    {
        try
        {
            bool hasPack = LevelSource.Root != null || PackFolders.HasPack;
            if ((WantedPack.IsNone && hasPack) || WantedPack.IsRetiring)
            {
                WantedPack.ResetRetiring();
                RetireNow();
            }
            else if (Preferences.GetInt(CacheBuildKey) == ClientBuild && UpdatePending() && WantedPack.MatchesStaged)
                AdoptStaged();
        }
        catch (Exception e)
        {
            Log.Warning($"[RemoteLevels] ApplyPending failed: {e.Message} — deferring to next launch");
        }
    }

    static void RetireNow()
    {
        bool wasServing = LevelSource.Root != null;
        DeletePacks();
        if (wasServing) LevelSource.Adopt(null);
        Log.Message("[RemoteLevels] retired downloaded pack — built-in levels from the next level load");
    }

    static void AdoptStaged()
    {
        bool wasServing = LevelSource.Root != null;
        PackFolders.TryDelete(PackFolders.Current);
        try { Directory.Move(PackFolders.Staged, PackFolders.Current); }
        catch (Exception e)
        {
            if (wasServing) LevelSource.Adopt(null);
            Log.Warning($"[RemoteLevels] pack adopt failed ({e.Message}) — it will apply on next launch");
            return;
        }

        LevelSource.Adopt(PackFolders.Current);
        string sha = PackFile.ShortHash(PackFolders.ShaOf(PackFolders.Current));
        Log.Message($"[RemoteLevels] pack {sha} adopted — serving from the next level load");
    }

    /// <summary>A level of the pack couldn't be built: the pack is never used again, the game's own levels take over.</summary>
    public static void QuarantineAndFallback()
    {
        if (LevelSource.Root is not { } root) return;
        string? sha = PackFolders.ShaOf(root);
        if (!string.IsNullOrEmpty(sha)) WantedPack.Quarantine(sha);
        PackFolders.TryDelete(root);
        LevelSource.Adopt(null);
        Log.Warning($"[RemoteLevels] pack {PackFile.ShortHash(sha)} could not be reconstructed (unknown entity / bad level) — "
            + "quarantined; reverted to built-in levels");
    }

    /// <summary>For analytics; empty for the game's own levels.</summary>
    public static string ActivePackId() => LevelSource.Root is { } root ? PackFile.ShortHash(PackFolders.ShaOf(root)) : "";

    /// <summary>When the pack was made, if it says so.</summary>
    public static string? ActivePackTimestamp()
    {
        if (LevelSource.Root is not { } root) return null;
        try
        {
            string path = Path.Combine(root, "metadata.json");
            if (!File.Exists(path)) return null;
            using var metadata = JsonDocument.Parse(File.ReadAllText(path));
            var time = DateTimeOffset.FromUnixTimeMilliseconds(metadata.RootElement.GetProperty("exported_at").GetInt64());
            return time.UtcDateTime.ToString("yyyy-MM-dd_HH-mm-ss_fff", CultureInfo.InvariantCulture);
        }
        catch (Exception)
        {
            return null;
        }
    }

    public static string? ActivePackName() =>
        LevelSource.Root is { } root && PackFolders.ShaOf(root) is { } sha ? WantedPack.NameOf(sha) : null;
}
