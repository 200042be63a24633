using Engine.Device;

namespace Core.Gameplay;

/// <summary>Decides at the start which levels this run of the game plays.</summary>
public static partial class RemoteLevels
{
    /// <summary>The folder of the pack to play; null for the levels that ship with the game.</summary>
    internal static string? ResolveDiskRoot()
    {
        try
        {
            if (Preferences.GetInt(CacheBuildKey) != ClientBuild)
            {
                DiscardAllPacks();
                return UseBuiltIn();
            }

            if (WantedSha != null) ForgetRetirePending();
            if (DesiredRetirePending() || (WantedSha == null && Preferences.Has(RetirePendingKey)))
            {
                DeletePacks();
                SweepOrphans();
                LogInfo("persisted retire from last session — cleared downloaded packs, active source: built-in levels");
                return null;
            }

            SweepOrphans();
            SettleStaged();
            return PickCurrent();
        }
        catch (Exception e)
        {
            Warn("resolve failed: " + e.Message);
            return null;
        }
    }

    /// <summary>Discards all packs: they are valid only for the build that downloaded them.</summary>
    static void DiscardAllPacks()
    {
        if (Directory.Exists(LevelsDir))
        {
            TryDelete(LevelsDir);
            LogInfo($"build changed ({Preferences.GetInt(CacheBuildKey)} → {ClientBuild}) — cleared downloaded cache");
        }

        if (Committed(CurrentDir) || Committed(StagedDir))
        {
            Warn("cache wipe incomplete — will retry next launch");
            return;
        }

        Preferences.SetInt(CacheBuildKey, ClientBuild);
        foreach (string key in (string[])[QuarantinedKey, RetirePendingKey, IntentKey, LastTargetKey]) Preferences.Delete(key);
        Preferences.Save();
    }

    /// <summary>The staged pack becomes the current one, if it is still the one that is wanted.</summary>
    static void SettleStaged()
    {
        if (!Committed(StagedDir))
        {
            TryDelete(StagedDir);
            return;
        }

        string? staged = CommittedSha(StagedDir);
        if (WantedSha is { } wanted && !IsSame(wanted, staged))
        {
            TryDelete(StagedDir);
            Warn($"discarding superseded staged pack {Short(staged)}; latest target is {Short(wanted)}");
            return;
        }

        TryDelete(CurrentDir);
        try { Directory.Move(StagedDir, CurrentDir); }
        catch (Exception e)
        {
            Warn("promote failed: " + e.Message);
            TryDelete(StagedDir);
        }
    }

    static string? PickCurrent()
    {
        if (!Committed(CurrentDir))
        {
            TryDelete(CurrentDir);
            return UseBuiltIn();
        }

        string? sha = CommittedSha(CurrentDir);
        if (IsSame(sha, QuarantinedSha))
        {
            TryDelete(CurrentDir);
            LogInfo($"active pack {Short(sha)} is quarantined — using built-in levels");
            return null;
        }

        LogInfo("active source: downloaded pack " + Short(sha));
        return CurrentDir;
    }

    static string? UseBuiltIn()
    {
        LogInfo("active source: built-in levels");
        return null;
    }

    static void DeletePacks()
    {
        TryDelete(StagedDir);
        TryDelete(CurrentDir);
        if (!Committed(StagedDir) && !Committed(CurrentDir)) ForgetRetirePending();
    }
}
