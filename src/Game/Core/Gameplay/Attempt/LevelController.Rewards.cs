using System.Globalization;
using Core.Economy;
using Core.Shop.Data;

namespace Core.Gameplay;

/// <summary>The coins for a won level, and moves that don't come with the level.</summary>
public sealed partial class LevelController
{
    PendingMovesGrant? m_pendingMovesGrant;

    /// <summary>The level that was won last.</summary>
    public int CompletedLevel { get; private set; }

    /// <summary>The coins that the last win was worth.</summary>
    public int LastReward { get; private set; }

    /// <summary>The coins for the last win so far, with what ads added.</summary>
    public int RewardGrantedThisWin { get; private set; }

    /// <summary>The attempt that was won last.</summary>
    public string? LastGameGuid { get; private set; }

    /// <summary>Pays the last reward once more, for an ad.</summary>
    public void GiveDoubleReward() => GiveForAd(LastReward, "2x_level_reward");

    /// <summary>Pays the last reward twice more, for an ad.</summary>
    public void GiveTripleReward() => GiveForAd(2 * LastReward, "3x_level_reward");

    public static void GrantBonusMoves(int moves, string sourceId, PaymentMethod payment)
    {
        if (moves <= 0) return;
        var transaction = EconomyTransaction.For("add_moves", payment).WithSourceId(sourceId);
        if (EconomyService.HasInstance) EconomyService.Instance.Grant(GameResourceType.Moves, moves, transaction);
        else if (Instance != null) Instance.MovesRemaining += moves;
    }

    /// <summary>Applies all grants of moves, as long as an attempt is running.</summary>
    ApplyResult IResourceApplier.Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        bool isOpen = m_currentLevel != null && !m_success && !m_fail;
        if (type != GameResourceType.Moves || delta < 1 || !isOpen) return ApplyResult.None("unregistered");
        int moves = (int)Math.Min(delta, int.MaxValue);
        MovesRemaining = (int)Math.Min((long)MovesRemaining + moves, int.MaxValue);
        RecordAppliedMovesGrant(moves, transaction);
        return ApplyResult.Full(delta);
    }

    /// <summary>Records the grant that the player continued with, for analytics.</summary>
    void RecordAppliedMovesGrant(int moves, EconomyTransaction? transaction)
    {
        if (transaction != null && m_outOfMovesStopOpen)
            m_pendingMovesGrant = new PendingMovesGrant(
                moves, transaction.GrantId, transaction.PurchaseGuid, transaction.ProductId);
    }

    void GiveLevelReward()
    {
        LastReward = LevelRewardMultiplierFeature.GetReward(m_rewardConfig, CurrentDifficulty);
        LastGameGuid = SessionId;
        RewardGrantedThisWin = LastReward;
        var rewards = new List<Reward>();
        if (LastReward >= 1) rewards.Add(new Reward(GameResourceType.Coin, LastReward));
        LevelEndRewardContributors.Collect(CompletedLevel, rewards);
        GrantLevelIncome(
            rewards, "level_end", CompletedLevel.ToString(CultureInfo.InvariantCulture), PaymentMethod.Free, SessionId);
    }

    void GiveForAd(int coins, string sourceId)
    {
        RewardGrantedThisWin += coins;
        GrantLevelIncome([new Reward(GameResourceType.Coin, coins)], "level_end_ad", sourceId, PaymentMethod.Ad, LastGameGuid);
    }

    void GrantLevelIncome(List<Reward> bundle, string source, string sourceId, PaymentMethod payment, string? gameGuid)
    {
        if (bundle.Count == 0) return;
        if (EconomyService.HasInstance)
        {
            EconomyService.Instance.Grant(bundle, EconomyTransaction.For(source, payment)
                .WithSourceId(sourceId).WithGameGuid(gameGuid).WithAnnouncement(LiveOps.DailyTask.AnnouncementSource.None));
            return;
        }

        foreach (var (type, amount) in bundle)
        {
            if (type == GameResourceType.Coin) Gold += (int)amount;
        }
    }
}
