using Core.Economy;
using Core.Events;
using Core.Shop.Data;

namespace Core.Gameplay;

/// <summary>Counts how often the player continued with more moves, and reports the offers that led there.</summary>
sealed class PlayOnReports(AttemptReports attempt)
{
    const int MaxAddMovesSnapshots = 6;

    PlayOnStopRef m_playOnStop;

    /// <summary>The offers shown in this stop.</summary>
    int m_playOnSurfaceSeq;

    double m_playOnImpressionAt;
    PlayOnClickRef m_coinClick, m_rewardedClick, m_iapClick;

    /// <summary>Moves granted while the offer was open, until the player goes on with them.</summary>
    PendingMovesGrant? m_pendingMovesGrant;

    /// <summary>An out-of-moves stop was reported, and the player hasn't continued yet.</summary>
    public bool IsStopOpen { get; set; }

    /// <summary>How often the player continued.</summary>
    public int AddMovesCount { get; private set; }

    public int MovesAdded { get; private set; }

    /// <summary>How often the player paid coins to continue.</summary>
    public int AddMovesUsedThisAttempt { get; private set; }

    public int RewardedCount { get; private set; }

    public int IapCount { get; private set; }

    /// <summary>The toys that were left each time.</summary>
    public List<int> PreAddMovesObstacleCounts { get; } = [];

    bool PlayOnReportable => attempt.IsReported && !string.IsNullOrEmpty(CurrentAttempt.Id) && IsStopOpen;

    public void NotifyPlayOnImpression(in PlayOnOffer offer)
    {
        if (!PlayOnReportable) return;
        m_playOnSurfaceSeq++;
        m_playOnImpressionAt = attempt.Clock.ForegroundNow();
        TalvenAnalytics.SendEvent(
            new LevelPlayOnImpressionAnalyticsEvent(attempt.AttemptRef, m_playOnStop, m_playOnSurfaceSeq, offer));
    }

    public void NotifyPlayOnClick(PlayOnDecision decision, bool? hadEnoughCoins = null)
    {
        if (!PlayOnReportable || m_playOnSurfaceSeq == 0) return;
        bool? enough = decision == PlayOnDecision.ContinueCoins ? hadEnoughCoins ?? false : null;
        long latencyMs = AttemptClock.ToMs(attempt.Clock.ForegroundNow() - m_playOnImpressionAt);
        var evt = new LevelPlayOnClickAnalyticsEvent(
            attempt.AttemptRef, m_playOnStop, m_playOnSurfaceSeq, decision, enough, latencyMs);
        TalvenAnalytics.SendEvent(evt);
        var click = new PlayOnClickRef(
            TalvenAnalytics.IsAnalyticsNull(evt.event_id) ? null : evt.event_id, m_playOnSurfaceSeq, true);
        switch (decision)
        {
            case PlayOnDecision.ContinueCoins: m_coinClick = click; break;
            case PlayOnDecision.ContinueRewarded: m_rewardedClick = click; break;
            case PlayOnDecision.ContinueIap: m_iapClick = click; break;
        }
    }

    public void ResetContinues()
    {
        AddMovesCount = MovesAdded = AddMovesUsedThisAttempt = RewardedCount = IapCount = 0;
        PreAddMovesObstacleCounts.Clear();
        IsStopOpen = false;
        m_playOnImpressionAt = 0;
        ForgetOffers();
    }

    public void OpenContinueOffer(PlayOnStopRef stop)
    {
        m_playOnStop = stop;
        ForgetOffers();
    }

    /// <summary>Records the grant that the player may continue with.</summary>
    public void RecordAppliedMovesGrant(int moves, EconomyTransaction? transaction)
    {
        if (transaction != null && IsStopOpen)
            m_pendingMovesGrant = new PendingMovesGrant(
                moves, transaction.GrantId, transaction.PurchaseGuid, transaction.ProductId);
    }

    void ForgetOffers()
    {
        m_playOnSurfaceSeq = 0;
        m_coinClick = m_rewardedClick = m_iapClick = default;
        m_pendingMovesGrant = null;
    }

    public void CountContinue(in MovesPurchasedEvent evt, int obstaclesLeft)
    {
        AddMovesCount++;
        MovesAdded += evt.Amount;
        switch (evt.Source)
        {
            case MovesGrantSource.LevelEndOffer: IapCount++; break;
            case MovesGrantSource.Rewarded: RewardedCount++; break;
            default: AddMovesUsedThisAttempt++; break;
        }

        if (PreAddMovesObstacleCounts.Count < MaxAddMovesSnapshots) PreAddMovesObstacleCounts.Add(obstaclesLeft);
    }

    public void SendPlayOnContinue(in MovesPurchasedEvent evt)
    {
        var pending = m_pendingMovesGrant;
        m_pendingMovesGrant = null;
        if (!PlayOnReportable || pending is not { } moves || evt.Amount <= 0) return;
        var (payment, click) = evt.Source switch
        {
            MovesGrantSource.LevelEndOffer => (PlayOnPayment.Iap, m_iapClick),
            MovesGrantSource.Rewarded => (PlayOnPayment.Ad, m_rewardedClick),
            _ => (PlayOnPayment.Coins, m_coinClick),
        };
        var grant = new PlayOnGrant
        {
            Payment = payment,
            PaidCoinAmount = payment == PlayOnPayment.Coins ? evt.PaidCoinAmount : 0,
            MovesGranted = moves.Amount,
            CoinBalanceAfter = EconomyService.Instance.GetBalance(GameResourceType.Coin),
            RewardedUsesLeftAfter = payment == PlayOnPayment.Ad ? evt.RewardedUsesLeftAfter : null,
            GrantId = moves.GrantId,
            PurchaseGuid = payment == PlayOnPayment.Iap ? moves.PurchaseGuid : null,
            ProductId = payment == PlayOnPayment.Iap ? moves.ProductId : null,
        };
        TalvenAnalytics.SendEvent(new LevelPlayOnContinueAnalyticsEvent(
            attempt.AttemptRef, m_playOnStop, click.Valid ? click.SurfaceSeq : m_playOnSurfaceSeq,
            click.Valid ? click.EventId : null, grant));
    }
}

/// <summary>Moves granted while the offer to continue was open.</summary>
readonly record struct PendingMovesGrant(int Amount, string? GrantId, string? PurchaseGuid, string? ProductId);

/// <summary>The click by which the player chose a way to pay to continue.</summary>
readonly record struct PlayOnClickRef(string? EventId, int SurfaceSeq, bool Valid);
