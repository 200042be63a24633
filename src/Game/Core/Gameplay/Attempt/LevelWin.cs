using Core.Economy;
using Core.Shop.Data;
using Core.UI;

namespace Core.Gameplay;

/// <summary>
/// A won level: what it pays, and all that changes with it, in one step of the save. Whenever the program ends, the next start
/// finds the whole win or a level that is still to be won. Screens only show it.
/// </summary>
public sealed class LevelWin
{
    const string RewardSource = "level_end", PostUnlockSource = "item_unlock";

    /// <summary>The first level that counts for the win streak.</summary>
    const int FirstStreakLevel = 36;

    public required int Level { get; init; }

    public LevelDifficulty Difficulty { get; init; }

    /// <summary>At the first attempt, and without more moves.</summary>
    public bool IsFirstTry { get; init; }

    /// <summary>The attempt is paid once, under grant ids that belong to it.</summary>
    public required string AttemptId { get; init; }

    /// <summary>Won from the options panel, without an attempt.</summary>
    public bool IsSimulated { get; init; }

    /// <summary>The coins for the level.</summary>
    public int Coins { get; private set; }

    /// <summary>The coins for the level, and what events have added.</summary>
    public IReadOnlyList<Reward> Rewards { get; private set; } = [];

    /// <summary>The coins that every few levels bring on top, or 0.</summary>
    public long PostUnlockCoins { get; private set; }

    /// <summary>Pays the win, makes the next level the player's, and tells the events.</summary>
    public void Record(LevelRewardConfig? config)
    {
        using var step = GlobalSave.BeginStep();
        GiveLevelReward(config);
        int next = IncrementLevel();
        PostUnlockCoins = config != null ? config.PostUnlockReward.RewardAt(next) : 0;
        Pay([new Reward(GameResourceType.Coin, PostUnlockCoins)], PostUnlockSource, next);
        CountWinStreak(next);
        LevelCounters.OnLevelWon(Level);
        LevelListeners.Tell(listener => listener.OnLevelWon(this));
        CurrentAttempt.LastWonId = AttemptId;
        GlobalSave.SaveToDisk();
    }

    void GiveLevelReward(LevelRewardConfig? config)
    {
        Coins = LevelRewardMultiplierFeature.GetReward(config, Difficulty);
        List<Reward> rewards = [new(GameResourceType.Coin, Coins)];
        LevelEndRewardContributors.Collect(Level, rewards);
        Rewards = rewards;
        Pay(rewards, RewardSource, Level);
    }

    void Pay(List<Reward> rewards, string source, int sourceId)
    {
        var transaction = IsSimulated
            ? EconomyTransaction.For("admin_panel", PaymentMethod.Admin).WithGameGuid(null)
            : EconomyTransaction.For(source, PaymentMethod.Free).WithSourceId(sourceId).WithGameGuid(AttemptId);
        EconomyService.Instance.Grant(
            rewards, transaction.WithGrant($"{source}_{AttemptId}").WithAnnouncement(AnnouncementSource.None));
    }

    int IncrementLevel()
    {
        RemoteLevels.ApplyPending();
        return PlayerLevel.Value = Level + 1;
    }

    static void CountWinStreak(int currentLevel)
    {
        if (!WinStreakFeature.Enabled || currentLevel < FirstStreakLevel) return;
        var streak = Variable.Get<IntVariable>("Int_WinStreakCount");
        streak.Value = Math.Min(streak.Value + 1, WinStreakView.FullStreak);
    }
}
