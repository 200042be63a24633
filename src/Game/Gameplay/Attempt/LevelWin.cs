using Core.Economy;
using Core.Shop.Data;

namespace Core.Gameplay;

/// <summary>
/// A won level: what it pays, and all that changes with it. Whenever the program ends, the next start finds the whole win or a level
/// that is still to be won. Screens only show it.
/// </summary>
public sealed class LevelWin
{
    const string RewardSource = "level_end", PostUnlockSource = "item_unlock";

    public required int Level { get; init; }

    public LevelDifficulty Difficulty { get; init; }

    /// <summary>At the first attempt, and without more moves.</summary>
    public bool IsFirstTry { get; init; }

    /// <summary>The attempt is paid once, under grant ids that belong to it.</summary>
    public required string AttemptId { get; init; }

    /// <summary>What a level pays; without it, the default.</summary>
    public LevelRewardConfig? Config { get; init; }

    /// <summary>Won from the options panel, without an attempt.</summary>
    public bool IsSimulated { get; init; }

    /// <summary>The coins for the level.</summary>
    public int Coins { get; private set; }

    /// <summary>The coins for the level, and what events have added.</summary>
    public IReadOnlyList<Reward> Rewards { get; private set; } = [];

    /// <summary>The coins that every few levels bring on top, or 0.</summary>
    public long PostUnlockCoins { get; private set; }

    /// <summary>Pays the win, makes the next level the player's, and tells the events.</summary>
    public void Record()
    {
        GiveLevelReward();
        int next = PlayerLevel.Value = Level + 1;
        PostUnlockCoins = Config != null ? Config.PostUnlockReward.RewardAt(next) : 0;
        Pay([new Reward(GameResourceType.Coin, PostUnlockCoins)], PostUnlockSource, next);
        LevelCounters.OnLevelWon(Level);
        LevelListeners.Tell(listener => listener.OnLevelWon(this));
    }

    void GiveLevelReward()
    {
        Coins = LevelRewardMultiplierFeature.GetReward(Config, Difficulty);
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
}
