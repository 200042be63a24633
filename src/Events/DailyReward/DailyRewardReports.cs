using System.Text.Json;
using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;
using DorvoBrumo.Ads;

namespace Core.LiveOps.DailyReward;

/// <summary>The analytics events of a run, its board and its results.</summary>
sealed class DailyRewardReports(DailyRewardEventService cards)
{
    const string CardPickStep = "card_pick", BonusPickStep = "bonus_pick";

    readonly LiveOpsViewReport m_results = new("results");
    (LiveOpsViewReport Report, string ViewId, bool AdPickEnabled)? m_board;
    string? m_bonusAdViewId;

    DailyRewardEventState State => cards.State;

    LiveOpsContext Context => new(cards.FeatureKey, State.EventId);

    string Phase =>
        !cards.HasSelection ? "first_pick"
        : cards.HasBonusPick && !cards.HasBonusSelection ? "bonus_pick"
        : cards.HasBonusPick || cards.HasLapsed || !cards.IsAdPickAvailable ? "done"
        : "bonus_available";

    public static string NewId() => Guid.NewGuid().ToString("N");

    public void ScreenOpened(OpenCause openCause, bool adPickEnabled)
    {
        var (report, viewId) = (new LiveOpsViewReport(cards.NeedsStartIntro ? "intro" : "main"), NewId());
        m_board = (report, viewId, adPickEnabled);
        report.Opened(Context, openCause, hasAnimation: true,
            BoardParams(viewId, adPickEnabled).Add("has_selection", cards.HasSelection).Add("ended", cards.IsEnded));
    }

    public void ScreenClosed(bool animationFinished, string closeMethod, bool bonusOfferShown)
    {
        if (State.HasEvent && m_board is var (report, viewId, adPickEnabled))
        {
            report.Closed(animationFinished, BoardParams(viewId, adPickEnabled).Add("picks_made", State.PickCount)
                .Add("bonus_offer_shown", bonusOfferShown).Add("close_method", closeMethod));
        }

        m_board = null;
    }

    public void ResultsOpened(Reward? first, Reward? bonus)
    {
        var rows = new[] { (StepId: CardPickStep, Reward: first), (StepId: BonusPickStep, Reward: bonus) }
            .Where(static row => row.Reward != null).Select(static row => new
            {
                step_id = row.StepId,
                item = ResourceNames.ForReport(row.Reward!.Value.Type),
                amount = row.Reward.Value.Amount,
            });
        var bag = LiveOpsParams.Create().Add("reward_index", cards.WonRewardIndex).Add("view_id", NewId())
            .Add("rewards_json", JsonSerializer.Serialize(rows));
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, bag);
    }

    public void ResultsClosed() => m_results.Closed(animationFinished: true, m_results.Opening);

    public void Started(long? sessionCount, bool migrated)
    {
        var bag = LiveOpsParams.Create().Add("card_count", cards.CardCount).AddNullable("session_count", sessionCount)
            .Add("reward_index", cards.WonRewardIndex);
        LiveOpsAnalytics.Start(Context, bag.AddIfTrue("migrated", migrated));
        if (!migrated) LiveOpsAnalytics.Joined(Context, "auto", bag);
    }

    public void PickPaid(Reward reward, bool isBonus, bool isAutoClaim)
    {
        var (stepId, grantId, card, rewardIndex, cardsJson) = isBonus
            ? (BonusPickStep, State.BonusGrantId, State.BonusSelectedCardIndex, State.BonusWonRewardIndex,
                CardsJson(State.BonusCardRewardIndices, State.SelectedCardIndex))
            : (CardPickStep, State.GrantId, State.SelectedCardIndex, State.WonRewardIndex,
                CardsJson(State.CardRewardIndices, skipCard: -1));
        var bag = LiveOpsParams.Create().Add("view_id", isAutoClaim ? null : m_board?.ViewId).Add("selected_card", card)
            .Add("reward_index", rewardIndex).Add("cards_json", cardsJson);
        LiveOpsAnalytics.StepCompleted(Context, stepId, isBonus ? 1 : 0, State.CompletedSent == true ? "final" : "step",
            isAutoClaim, [reward], grantId, bag, isBonus ? State.BonusAdAttemptId : null);
    }

    public void PlayAgainClicked(string adAttemptId)
    {
        m_bonusAdViewId = m_board?.ViewId;
        LiveOpsAnalytics.ButtonClicked(Context, "main", "play_again", adAttemptId,
            LiveOpsParams.Create().Add("view_id", m_bonusAdViewId).Add("phase", Phase));
    }

    public void BonusUnlocked(bool isWeighted)
    {
        var bag = LiveOpsParams.Create().Add("view_id", m_bonusAdViewId).Add("reward_index", State.BonusWonRewardIndex)
            .Add("pool_json", CardsJson(State.CardRewardIndices, State.SelectedCardIndex))
            .Add("draw_mode", isWeighted ? "weighted" : "uniform")
            .Add("is_test_ad", AppLovinMaxService.Instance.IsRewardedStubActive);
        LiveOpsAnalytics.StepReached(Context, BonusPickStep, stepIndex: 1, "step", target: 1, bag, State.BonusAdAttemptId);
    }

    LiveOpsParams BoardParams(string viewId, bool adPickEnabled) =>
        LiveOpsParams.Create().Add("view_id", viewId).Add("phase", Phase).Add("adpick_enabled", adPickEnabled);

    string CardsJson(List<int> map, int skipCard)
    {
        var pool = cards.Pool;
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
}
