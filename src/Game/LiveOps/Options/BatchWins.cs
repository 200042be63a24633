using Core.Economy;
using Core.Gameplay;
using Core.Stats;
using Engine.Content;

namespace Core.LiveOps;

/// <summary>Levels that are won without being played, for testers.</summary>
sealed class BatchWins(bool firstTry)
{
    readonly BatchWinDebugRefs m_refs = Assets.Load<BatchWinDebugRefs>(BatchWinDebugRefs.ResourcePath);
    readonly List<string> m_skipped = [], m_uncounted = [];
    readonly List<LevelWin> m_won = [];
    long m_obstacles;

    public void WinNext()
    {
        int level = PlayerLevel.Value;
        var win = new LevelWin
        {
            Level = level,
            Difficulty = LevelDifficultyResolver.Resolve(level),
            IsFirstTry = firstTry,
            AttemptId = GrantIds.New(),
            Config = m_refs.LevelRewardConfig,
            IsSimulated = true,
        };
        StatsService.Instance.CountWin(firstTry);
        CountObstacles(level);
        win.Record();
        m_won.Add(win);
    }

    public string Describe()
    {
        if (m_uncounted.Count > 0) m_skipped.Add($"obstacles of {m_uncounted.Count} level(s) ({m_uncounted[0]})");
        return $"coins +{m_won.Sum(static win => win.Coins)} level / "
            + $"+{m_won.Sum(static win => win.PostUnlockCoins)} success screen, {m_obstacles} obstacles, "
            + $"{WinsOf(LevelDifficulty.Hard)} Hard / {WinsOf(LevelDifficulty.SuperHard)} SuperHard"
            + (m_skipped.Count > 0 ? ". SKIPPED: " + string.Join("; ", m_skipped) : "");
    }

    int WinsOf(LevelDifficulty difficulty) => m_won.Count(win => win.Difficulty == difficulty);

    void CountObstacles(int level)
    {
        var byType = new Dictionary<ObstacleType, int>();
        int count = LevelObstacleCounter.Count(level, m_refs.EntityDatabase, byType, out string? error);
        if (error != null) m_uncounted.Add(error);
        else m_obstacles += count;
        if (error != null) return;

        byType[ObstacleType.None] = count - byType.Values.Sum();
        foreach (var (type, number) in byType) LevelListeners.Tell(listener => listener.OnObstaclesCleared(type, number));
    }
}

/// <summary>Counts the toys of a level from its document, without building it.</summary>
public static class LevelObstacleCounter
{
    /// <param name="byType">The counts are added to it; toys without a type are only in the total.</param>
    /// <returns>-1 if the level can't be counted.</returns>
    public static int Count(int level, EntityDatabase database, Dictionary<ObstacleType, int> byType, out string? error)
    {
        bool isResolved = LevelProgression.Resolve(level, out LevelResolution at);
        var data = isResolved ? LevelLoaderService.LoadData(at.Collection, at.Index) : null;
        error = data != null ? null
            : isResolved ? $"{at.Collection}/{at.Index:00000} could not be loaded"
            : $"no collection resolves level {level}";
        if (data == null) return -1;

        var swap = at.IsLoopCollection
            ? ObstacleSwapper.Create(ObstacleSwapConfig.Current, database, at.Index, at.LoopIndex, data)
            : null;
        int total = 0;
        foreach (var entity in data.Entities ?? [])
        {
            if (entity?.Id is not { Length: > 0 } id) continue;
            var template = LevelSerializer.Resolve(database, swap?.Remap(id) ?? id, data.Difficulty);
            if (template == null) continue;
            foreach (var obstacle in template.Owner.GetAllBelow<Obstacle>(includeInactive: true))
            {
                if (!IsOnWithin(obstacle.Owner, template.Owner)) continue;
                total++;
                if (obstacle.Type != ObstacleType.None) byType[obstacle.Type] = byType.GetValueOrDefault(obstacle.Type) + 1;
            }
        }

        return total;
    }

    static bool IsOnWithin(SceneObject part, SceneObject root) =>
        part == root || (part.ActiveSelf && IsOnWithin(part.Parent!, root));
}
