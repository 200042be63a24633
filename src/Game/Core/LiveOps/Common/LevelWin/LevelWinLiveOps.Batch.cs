using Core.Economy;
using Core.Gameplay;
using Core.LiveOps.DailyTask;
using Core.Shop.Data;
using Core.Stats;
using DorvoBrumo.Backend;
using Engine.Assets;

namespace Core.LiveOps;

/// <summary>For testers: many wins at once from the menu, with all that they would bring to events, counters and coins.</summary>
public static partial class LevelWinLiveOps
{
    /// <returns>False, and nothing has changed, while a level is loaded or if there is nothing to win.</returns>
    public static bool DebugApplyBatchWins(int count, bool firstTry, out int fromLevel, out int toLevel, out string? summary)
    {
        (fromLevel, toLevel, summary) = (0, 0, null);
        if (count < 1 || LevelController.Instance != null) return false;

        RemoteLevels.ApplyPending();
        var currentLevel = Variable.Get<IntVariable>("Int_CurrentLevel");
        var batch = new Batch(currentLevel, firstTry);
        fromLevel = currentLevel.Value = Math.Max(1, currentLevel.Value);
        for (int i = 0; i < count; i++) batch.WinNext();
        (toLevel, summary) = (currentLevel.Value, batch.Describe());
        if (BackendService.HasInstance) BackendService.Instance.OnLevelWon(toLevel - 1);
        return true;
    }

    static void GiveDebugReward(List<Reward> bundle)
    {
        var transaction = EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null)
            .WithAnnouncement(AnnouncementSource.None);
        if (bundle.Count > 0 && EconomyService.HasInstance) EconomyService.Instance.Grant(bundle, transaction);
    }

    sealed class Batch
    {
        readonly BatchWinDebugRefs m_refs = Assets.Load<BatchWinDebugRefs>(BatchWinDebugRefs.ResourcePath);
        readonly List<string> m_skipped = [], m_uncounted = [];
        readonly List<LevelDifficulty> m_won = [];
        readonly SuccessScreenReward? m_successReward;
        readonly IntVariable m_currentLevel;
        readonly bool m_firstTry;

        long m_levelCoins, m_successCoins, m_obstacles;

        public Batch(IntVariable currentLevel, bool firstTry)
        {
            (m_currentLevel, m_firstTry, m_successReward) =
                (currentLevel, firstTry, SuccessScreenReward.FromScene(out string? error));
            if (error != null) m_skipped.Add($"success-screen coins ({error})");
            if (!EconomyService.HasInstance) m_skipped.Add("all coins (no EconomyService)");
        }

        public void WinNext()
        {
            int level = m_currentLevel.Value;
            var difficulty = LevelDifficultyResolver.Resolve(level);
            m_won.Add(difficulty);
            if (StatsService.HasInstance) StatsService.Instance.CountWin(m_firstTry);

            var rewards = Coins(m_refs.LevelRewardConfig.GetReward(difficulty), ref m_levelCoins);
            LevelEndRewardContributors.Collect(level, rewards);
            GiveDebugReward(rewards);
            CountObstacles(level);

            m_currentLevel.Value = level + 1;
            ApplyToEvents(level, difficulty, m_firstTry, Variable.Get<IntVariable>("Int_ConsecutiveWinCount"));
            GiveDebugReward(Coins(m_successReward?.RewardAt(level + 1) ?? 0, ref m_successCoins));
        }

        public string Describe()
        {
            if (m_uncounted.Count > 0) m_skipped.Add($"obstacles of {m_uncounted.Count} level(s) ({m_uncounted[0]})");
            return $"coins +{m_levelCoins} level / +{m_successCoins} success screen, {m_obstacles} obstacles, "
                + $"{m_won.Count(static d => d == LevelDifficulty.Hard)} Hard / "
                + $"{m_won.Count(static d => d == LevelDifficulty.SuperHard)} SuperHard"
                + (m_skipped.Count > 0 ? ". SKIPPED: " + string.Join("; ", m_skipped) : "");
        }

        static List<Reward> Coins(long amount, ref long total)
        {
            total += amount;
            return amount > 0 ? [new Reward(GameResourceType.Coin, amount)] : [];
        }

        void CountObstacles(int level)
        {
            var byType = new Dictionary<ObstacleType, int>();
            int count = LevelObstacleCounter.Count(level, m_refs.EntityDatabase, byType, out string? error);
            if (error != null) m_uncounted.Add(error);
            else m_obstacles += count;
            if (error != null || !DailyTaskService.HasInstance) return;

            DailyTaskService.Instance.AddInLevelCounter("obstacle_demolished", count);
            foreach (var (type, number) in byType)
                DailyTaskService.Instance.AddInLevelCounter(DailyTaskCounters.ObstacleDemolishedOf($"{type}")!, number);
        }
    }
}
