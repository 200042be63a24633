/*
 * Follows each out-of-moves stop from the offers shown, through the player's clicks, to the moves
 * granted. OpenContinueOffer starts a stop with fresh offer numbers, impressions and clicks are
 * reported against it, and SendPlayOnContinue joins the grant to the click that led to it.
 * Separate counters for the whole attempt grow in CountContinue, whether or not anything is
 * reported, and go back to zero in ResetContinues.
 */
using Core.Economy;
using Core.Events;
using Core.Shop.Data;

namespace Core.Gameplay;

/// <summary>Counts how often the player continued with more moves, and reports the offers that led there.</summary>
public sealed partial class LevelController
{
    /// <summary>
    /// Further continues are still counted, but a seventh adds no snapshot.
    /// </summary>
    const int MaxAddMovesSnapshots = 6;

    readonly List<int> m_preAddMovesObstacleCounts = [];

    /// <summary>An out-of-moves stop was reported, and the player hasn't continued yet.</summary>
    bool m_outOfMovesStopOpen;

    PlayOnStopRef m_playOnStop;

    /// <summary>The offers shown in this stop.</summary>
    int m_playOnSurfaceSeq;

    double m_playOnImpressionAt;
    PlayOnClickRef m_coinClick, m_rewardedClick, m_iapClick;
    int m_addMovesCount;
    int m_movesAdded;
    int m_playOnRewardedCount;
    int m_playOnIapCount;

    /// <summary>How often the player paid coins to continue.</summary>
    public int AddMovesUsedThisAttempt { get; private set; }

    /// <summary>
    /// Offers are reported only for an attempt with analytics, a level number and an id, and only
    /// while its stop is open.
    /// </summary>
    bool PlayOnReportable => m_attemptAnalytics && m_levelNumber >= 0 && !string.IsNullOrEmpty(SessionId) && m_outOfMovesStopOpen;

    public void NotifyPlayOnImpression(in PlayOnOffer offer)
    {
        if (!PlayOnReportable) return;
        m_playOnSurfaceSeq++;
        m_playOnImpressionAt = ForegroundNow();
        TalvenAnalytics.SendEvent(new LevelPlayOnImpressionAnalyticsEvent(AttemptRef, m_playOnStop, m_playOnSurfaceSeq, offer));
    }

    public void NotifyPlayOnClick(PlayOnDecision decision, bool? hadEnoughCoins = null)
    {
        // A click needs an offer to belong to; zero means none has been shown in this stop.
        if (!PlayOnReportable || m_playOnSurfaceSeq == 0) return;
        // Only a coin decision carries this answer: unknown becomes false there, and other
        // decisions send null.
        bool? enough = decision == PlayOnDecision.ContinueCoins ? hadEnoughCoins ?? false : null;
        var evt = new LevelPlayOnClickAnalyticsEvent(
            AttemptRef, m_playOnStop, m_playOnSurfaceSeq, decision, enough, ToMs(ForegroundNow() - m_playOnImpressionAt));
        TalvenAnalytics.SendEvent(evt);
        var click = new PlayOnClickRef(
            TalvenAnalytics.IsAnalyticsNull(evt.event_id) ? null : evt.event_id, m_playOnSurfaceSeq, true);
        // One click is kept for each way of paying, and a later one replaces it. Other decisions
        // are reported but not remembered, as no grant follows from them here.
        switch (decision)
        {
            case PlayOnDecision.ContinueCoins: m_coinClick = click; break;
            case PlayOnDecision.ContinueRewarded: m_rewardedClick = click; break;
            case PlayOnDecision.ContinueIap: m_iapClick = click; break;
        }
    }

    void ResetContinues()
    {
        m_addMovesCount = m_movesAdded = AddMovesUsedThisAttempt = m_playOnRewardedCount = m_playOnIapCount = 0;
        m_preAddMovesObstacleCounts.Clear();
        m_outOfMovesStopOpen = false;
        m_playOnImpressionAt = 0;
        ForgetOffers();
    }

    void OpenContinueOffer(int stageObstaclesLeft)
    {
        m_phase = LevelPhase.Recovery;
        m_playOnStop = new PlayOnStopRef(m_endSeq, CurrentStage, stageObstaclesLeft);
        // Offer numbers begin again at 1 in each stop, and clicks from the last stop can't be
        // matched to a grant in this one.
        ForgetOffers();
    }

    void ForgetOffers()
    {
        m_playOnSurfaceSeq = 0;
        m_coinClick = m_rewardedClick = m_iapClick = default;
        m_pendingMovesGrant = null;
    }

    void CountContinue(in MovesPurchasedEvent evt)
    {
        m_addMovesCount++;
        m_movesAdded += evt.Amount;
        switch (evt.Source)
        {
            case MovesGrantSource.LevelEndOffer: m_playOnIapCount++; break;
            case MovesGrantSource.Rewarded: m_playOnRewardedCount++; break;
            // Any source other than the two above counts as paid with coins, as it does in
            // SendPlayOnContinue.
            default: AddMovesUsedThisAttempt++; break;
        }

        if (m_preAddMovesObstacleCounts.Count < MaxAddMovesSnapshots) m_preAddMovesObstacleCounts.Add(LevelObstaclesLeft);
    }

    void SendPlayOnContinue(in MovesPurchasedEvent evt)
    {
        // Taken and cleared before the checks, so a grant that goes unreported can't be attached
        // to a later continue.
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
            CoinBalanceAfter = EconomyService.HasInstance ? EconomyService.Instance.GetBalance(GameResourceType.Coin) : 0,
            RewardedUsesLeftAfter = payment == PlayOnPayment.Ad ? evt.RewardedUsesLeftAfter : null,
            GrantId = moves.GrantId,
            PurchaseGuid = payment == PlayOnPayment.Iap ? moves.PurchaseGuid : null,
            ProductId = payment == PlayOnPayment.Iap ? moves.ProductId : null,
        };
        // The grant is tied to the offer that was clicked, not the latest one: a coin click on
        // offer 1 still reports 1 if offer 2 has appeared since. Without a matching click, the
        // latest number is sent with no click id.
        TalvenAnalytics.SendEvent(new LevelPlayOnContinueAnalyticsEvent(
            AttemptRef, m_playOnStop, click.Valid ? click.SurfaceSeq : m_playOnSurfaceSeq,
            click.Valid ? click.EventId : null, grant));
    }
}
