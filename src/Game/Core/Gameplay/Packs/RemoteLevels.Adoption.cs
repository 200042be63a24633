using Engine.Device;

namespace Core.Gameplay;

/// <summary>Switches the level source between two attempts, or when a pack turns out to be unplayable.</summary>
public static partial class RemoteLevels
{
    /// <summary>Called between attempts: activates the staged pack, or retires the current one.</summary>
    public static void ApplyPending()
    {
        try
        {
            bool hasPack = LevelSource.Root != null || Committed(CurrentDir) || Committed(StagedDir);
            if ((DesiredRetirePending() && hasPack) || s_retirePending || Preferences.Has(RetirePendingKey))
            {
                s_retirePending = false;
                RetireNow();
            }
            else if (Preferences.GetInt(CacheBuildKey) == ClientBuild && Committed(StagedDir) && StagedMatchesDesiredIntent())
                AdoptStaged();
        }
        catch (Exception e)
        {
            Warn($"ApplyPending failed: {e.Message} — deferring to next launch");
        }
    }

    /// <summary>A level of the pack couldn't be built: the pack is never used again, the game's own levels take over.</summary>
    public static void QuarantineAndFallback()
    {
        if (LevelSource.Root is not { } root) return;
        string? sha = CommittedSha(root);
        if (!string.IsNullOrEmpty(sha))
        {
            Preferences.SetText(QuarantinedKey, sha);
            Preferences.Save();
        }

        TryDelete(root);
        LevelSource.Adopt(null);
        Warn(
            $"pack {Short(sha)} could not be reconstructed (unknown entity / bad level) — "
            + "quarantined; reverted to built-in levels");
    }

    static void RetireNow()
    {
        bool wasServing = LevelSource.Root != null;
        DeletePacks();
        if (wasServing) LevelSource.Adopt(null);
        LogInfo("retired downloaded pack — built-in levels from the next level load");
    }

    static void AdoptStaged()
    {
        bool wasServing = LevelSource.Root != null;
        TryDelete(CurrentDir);
        try { Directory.Move(StagedDir, CurrentDir); }
        catch (Exception e)
        {
            if (wasServing) LevelSource.Adopt(null);
            Warn($"pack adopt failed ({e.Message}) — it will apply on next launch");
            return;
        }

        LevelSource.Adopt(CurrentDir);
        LogInfo($"pack {Short(CommittedSha(CurrentDir))} adopted — serving from the next level load");
    }
}
