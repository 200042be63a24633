using Core.Gameplay;

namespace Core.Boosters;

/// <summary>The boosters that the player brought along act when the level starts.</summary>
public sealed partial class BoosterManager
{
    /// <summary>In the catalogue's order, then in that of choosing. What is unlimited runs without having been chosen.</summary>
    public List<PreLevelRun> PlanPreLevelRuns(int level)
    {
        var runs = new List<PreLevelRun>(s_preLevelArmed.Count + 1);
        var chosen = s_preLevelArmed.Select(static selection => selection.Booster);
        foreach (var booster in m_catalog.Where(static booster => booster.IsPreLevel).Union(chosen))
        {
            int index = FindPreLevelSelection(booster);
            TryPlan(runs, index >= 0 ? s_preLevelArmed[index] : new(booster, Free: false, ByUnlimited: true), level);
        }

        return runs;
    }

    public IReadOnlyList<Booster> UnlimitedPreLevelBoosters(int level) =>
        [.. PlanPreLevelRuns(level).Where(static run => run.Unlimited).Select(static run => run.Booster)];

    /// <summary>All are paid before the first one runs.</summary>
    /// <param name="levelStillOpen">Asked before each; false ends the series.</param>
    public async Promise RunPreLevelAsync(BallController? cannon, Func<bool>? levelStillOpen = null)
    {
        var runs = PlanPreLevelRuns(PlayerLevel);
        if (s_preLevelArmed.Count > 0)
        {
            s_preLevelArmed.Clear();
            PreLevelChanged?.Invoke();
        }

        var committed = runs.FindAll(CommitPreLevel);
        ReleaseStartLatch();
        if (runs.Count > 0) Changed?.Invoke();
        foreach (var run in committed)
        {
            if (levelStillOpen?.Invoke() == false) return;
            await run.Booster.RunAtLevelStartAsync(cannon);
        }
    }

    static void TryPlan(List<PreLevelRun> runs, PreLevelSelection selection, int level)
    {
        if (selection.Booster.IsLockedAt(level)) return;
        bool unlimited = !selection.Free && UnlimitedForThisLevel(selection.Booster);
        if (unlimited || !selection.ByUnlimited) runs.Add(new PreLevelRun(selection.Booster, selection.Free, unlimited));
    }

    bool CommitPreLevel(PreLevelRun run)
    {
        if (run.Unlimited)
        {
            BumpCounter(m_usedUnlimitedCounts, run.Booster);
            AnnounceUse(run.Booster);
            return true;
        }

        if (!run.Free && !SpendOne(run.Booster)) return false;
        CountUse(run.Booster);
        return true;
    }

    /// <summary>A booster that will run, and whether it is free or covered by unlimited time.</summary>
    public readonly record struct PreLevelRun(Booster Booster, bool Free, bool Unlimited);
}
