using Core.Economy;
using Core.LiveOps.DailyTask;
using Core.Shop.Data;

namespace Core.Gameplay;

/// <summary>The last win, and moves that don't come with the level.</summary>
public sealed partial class LevelController
{
    PendingMovesGrant? m_pendingMovesGrant;

    LevelWin? m_lastWin;

    /// <summary>The level that was won last.</summary>
    public int CompletedLevel => m_lastWin?.Level ?? 0;

    /// <summary>The coins that the last win was worth.</summary>
    public int LastReward => m_lastWin?.Coins ?? 0;

    /// <summary>The coins for the last win so far, with what ads added.</summary>
    public int RewardGrantedThisWin { get; private set; }

    /// <summary>The attempt that was won last.</summary>
    public string? LastGameGuid => m_lastWin?.AttemptId;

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

    void GiveForAd(int coins, string sourceId)
    {
        RewardGrantedThisWin += coins;
        EconomyService.Instance.Grant(GameResourceType.Coin, coins, EconomyTransaction.For("level_end_ad", PaymentMethod.Ad)
            .WithSourceId(sourceId).WithGameGuid(LastGameGuid).WithAnnouncement(AnnouncementSource.None));
    }
}
