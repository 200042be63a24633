using System.Text.Json;
using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;
using DorvoBrumo.Ads;

namespace Core.LiveOps.DailyReward;

/// <summary>The analytics events of a run, its board and its results.</summary>
public sealed partial class DailyRewardEventService
{
    const string CardPickStep = "card_pick", BonusPickStep = "bonus_pick";

    (LiveOpsViewReport Report, string ViewId, bool AdPickEnabled)? m_board;
    (LiveOpsViewReport Report, string EventId, LiveOpsParams Params, bool ShowsBonus)? m_results;
    string? m_bonusAdViewId;

    LiveOpsContext Ctx => new(FeatureKey, EventId);

    public void NotifyScreenOpened(OpenCause openCause)
    {
        if (!IsFeatureEnabled || !State.HasEvent) return;
        var (report, viewId, adPickEnabled) =
            (new LiveOpsViewReport(NeedsStartIntro ? "intro" : "main"), NewId(), RunOffersAdPick());
        m_board = (report, viewId, adPickEnabled);
        report.Opened(Ctx, openCause, hasAnimation: true,
            BoardParams(viewId, adPickEnabled).Add("has_selection", HasSelection).Add("ended", IsEnded));
    }

    public void NotifyScreenClosed(bool animationFinished, string closeMethod, bool bonusOfferShown)
    {
        if (State.HasEvent && m_board is var (report, viewId, adPickEnabled))
        {
            report.Closed(animationFinished, BoardParams(viewId, adPickEnabled).Add("picks_made", PicksMade(State))
                .Add("bonus_offer_shown", bonusOfferShown).Add("close_method", closeMethod));
        }

        (m_board, m_screenOpen) = (null, false);
        if (IsEnded) Tick();
    }

    public void NotifyResultsOpened()
    {
        if (!IsFeatureEnabled || !State.HasEvent) return;
        string rewardsJson = JsonSerializer.Serialize(PendingReveals().Select(static row =>
            new { step_id = row.StepId, item = ResourceNames.ForReport(row.Reward.Type), amount = row.Reward.Amount }));
        var bag =
            LiveOpsParams.Create().Add("reward_index", WonRewardIndex).Add("view_id", NewId()).Add("rewards_json", rewardsJson);
        m_results = (new LiveOpsViewReport("results"), EventId, bag, HasSelection && IsBonusRewardOwed);
        m_results.Value.Report.Opened(Ctx, OpenCause.Auto, hasAnimation: true, bag);
    }

    /// <summary>Nothing follows the bonus reward, so its showing completes the run.</summary>
    public void NotifyResultsClosed()
    {
        if (m_results is not var (report, eventId, bag, showsBonus)) return;
        m_results = null;
        report.Closed(animationFinished: true, bag);
        if (showsBonus && eventId == EventId) SendCompleted(timeFinished: false);
    }

    static string NewId() => Guid.NewGuid().ToString("N");

    static int PicksMade(DailyRewardEventState run) => run.HasBonusSelection ? 2 : run.HasSelection ? 1 : 0;

    LiveOpsParams BoardParams(string viewId, bool adPickEnabled) =>
        LiveOpsParams.Create().Add("view_id", viewId).Add("phase", AnalyticsPhase()).Add("adpick_enabled", adPickEnabled);

    string AnalyticsPhase() =>
        !HasSelection ? "first_pick"
        : HasBonusPick && !HasBonusSelection ? "bonus_pick"
        : !State.RewardGranted || HasBonusPick || HasLapsed || !IsAdPickAvailable ? "done"
        : "bonus_available";

    string CardsJson(List<int> map, int skipCard)
    {
        var pool = Pool;
        return JsonSerializer.Serialize(
            from place in map.Index()
            where place.Index != skipCard
            let reward = pool.RewardAt(place.Item)
            select new
            {
                card = place.Index,
                reward_index = reward != null ? place.Item : (int?)null,
                item = reward != null ? ResourceNames.ForReport(reward.Value.Type) : null,
                amount = reward?.Amount,
                weight = reward != null ? pool.WeightAt(place.Item) : (int?)null,
            });
    }

    void SendStart(bool migrated)
    {
        var bag = LiveOpsParams.Create().Add("card_count", CardCount).AddNullable("session_count", SessionCount)
            .Add("reward_index", WonRewardIndex);
        LiveOpsAnalytics.Start(Ctx, migrated ? bag.Add("migrated", true) : bag);
        if (!migrated) LiveOpsAnalytics.Joined(Ctx, "auto", bag);
    }

    void SendPickPaid(Reward reward, bool isBonus, bool isAutoClaim)
    {
        var (stepId, grantId, card, rewardIndex, cardsJson) = isBonus
            ? (BonusPickStep, State.BonusGrantId, State.BonusSelectedCardIndex, State.BonusWonRewardIndex,
                CardsJson(State.BonusCardRewardIndices, SelectedCardIndex))
            : (CardPickStep, State.GrantId, SelectedCardIndex, WonRewardIndex, CardsJson(State.CardRewardIndices, skipCard: -1));
        var bag = LiveOpsParams.Create().Add("view_id", isAutoClaim ? null : m_board?.ViewId).Add("selected_card", card)
            .Add("reward_index", rewardIndex).Add("cards_json", cardsJson);
        LiveOpsAnalytics.StepCompleted(Ctx, stepId, isBonus ? 1 : 0, State.CompletedSent == true ? "final" : "step", isAutoClaim,
            [reward], grantId, bag, isBonus ? State.BonusAdAttemptId : null);
    }

    void SendPlayAgainClicked(string adAttemptId)
    {
        m_bonusAdViewId = m_board?.ViewId;
        LiveOpsAnalytics.ButtonClicked(Ctx, "main", "play_again", adAttemptId,
            LiveOpsParams.Create().Add("view_id", m_bonusAdViewId).Add("phase", AnalyticsPhase()));
    }

    void SendBonusUnlocked(bool isWeighted)
    {
        var bag = LiveOpsParams.Create().Add("view_id", m_bonusAdViewId).Add("reward_index", State.BonusWonRewardIndex)
            .Add("pool_json", CardsJson(State.CardRewardIndices, SelectedCardIndex))
            .Add("draw_mode", isWeighted ? "weighted" : "uniform")
            .Add("is_test_ad", AppLovinMaxService.Instance.IsRewardedStubActive);
        LiveOpsAnalytics.StepReached(Ctx, BonusPickStep, stepIndex: 1, "step", target: 1, bag, State.BonusAdAttemptId);
    }
}
