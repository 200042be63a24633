using System.Text.Json.Nodes;
using Core.Analytics;
using Core.Analytics.Offers;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The analytics events of a day and its views. The banked steps may belong to the day before.</summary>
sealed class WatchAndWinOfferReports(WatchAndWinOfferService offer)
{
    const string StepType = "free";

    OpenCause m_nextOpenCause;
    string? m_menuShownEventId;
    WatchAndWinOfferView? m_results;

    WatchAndWinOfferState State => offer.State;

    OfferContext Context => ContextFor(offer.EventId, State);

    OfferCustomParams DayProgress => Progress(State, offer.EventId);

    public void ScreenOpening(OpenCause cause) => m_nextOpenCause = cause;

    public WatchAndWinOfferView MainOpened()
    {
        var view = new WatchAndWinOfferView(OfferViewReport.Main, OfferTriggers.Of(m_nextOpenCause), State);
        m_nextOpenCause = OpenCause.Manual;
        if (offer.ShouldShowMenuIcon) Shown("popup", view.OpenMethod, DayProgress.Add("view_id", view.ViewId));
        Opened(view);
        return view;
    }

    public void ResultsOpened(WatchAndWinOfferState day)
    {
        if (m_results != null) return;
        m_results = new WatchAndWinOfferView(OfferViewReport.Results, OfferTriggers.Of(OpenCause.Auto), day);
        Opened(m_results);
    }

    public void ResultsClosed()
    {
        var view = m_results;
        m_results = null;
        Closed(view);
    }

    public void Closed(WatchAndWinOfferView? view)
    {
        if (view != null) OfferAnalytics.SendViewClose(ContextFor(view.Day.EventId, view.Day), view.ViewType, ViewParams(view));
    }

    /// <inheritdoc cref="WatchAndWinOfferService.ReportMenuFace"/>
    public void MenuFace(bool visible)
    {
        string? shown = visible && offer.HasEvent ? offer.EventId : null;
        if (shown == m_menuShownEventId) return;
        m_menuShownEventId = shown;
        if (shown == null) return;
        long sinceMs = State.RolledAtMs > 0 ? State.RolledAtMs : offer.StartMs;
        Shown("main_menu", OfferMenuVisits.TriggerFor(sinceMs), DayProgress);
    }

    public void ForgetMenuFace() => m_menuShownEventId = null;

    /// <param name="isMigrated">The day was saved by a version that didn't report it.</param>
    public void Started(bool isMigrated) => OfferAnalytics.SendStarted(Context, DayProgress
        .Add("steps_json", StepsJson(State.Steps)).Add("run_number", State.RunCount)
        .Add("duration_ms", offer.EndMs - offer.StartMs).Add("window_end_ms", offer.EndMs).Add("migrated", isMigrated ? 1 : 0));

    public void StepReached(WatchAndWinOfferBankedStep step, string? viewId)
    {
        int index = step.StepNumber ?? 0;
        var custom = DayProgress.Add("view_id", viewId)
            .Add("earned_items_json", OfferItems.FromShopRewards(step.Rewards).ItemsJson);
        OfferAnalytics.SendStepReached(Context, index, StepType, offer.GetStepAdsRequired(index), custom, step.AdAttemptId);
    }

    /// <param name="day">Null if the step's day is no longer on record.</param>
    public void StepClaimed(WatchAndWinOfferBankedStep step, WatchAndWinOfferState? day, bool isAutoClaim)
    {
        var custom = Progress(day, step.EventId).Add("view_id", isAutoClaim ? null : m_results?.ViewId)
            .Add("claim_method", "ad").Add("ad_placement", WatchAndWinOfferService.AdPlacement);
        OfferAnalytics.SendStepClaimed(ContextFor(step.EventId, day), step.StepNumber, StepType,
            OfferItems.FromShopRewards(step.Rewards), isAutoClaim, step.GrantId, custom, step.AdAttemptId);
    }

    public void Expired() => OfferAnalytics.SendExpired(Context, DayProgress);

    public void Settled(WatchAndWinOfferState day, string reason) => Settled(day, reason, Progress(day, day.EventId));

    public void Cancelled() => Settled(State, "cancelled", DayProgress.Add("debug", 1));

    static string StepsJson(List<WatchAndWinOfferStepDto> steps) => new JsonArray(
    [
        .. steps.Select(static (step, index) => new JsonObject
        {
            ["step_number"] = index,
            ["ads_required"] = step.AdsRequired,
            ["items"] = JsonNode.Parse(OfferItems.FromShopRewards(step.ToShopRewards()).ItemsJson ?? "[]"),
        }),
    ]).ToJsonString();

    OfferContext ContextFor(string? eventId, WatchAndWinOfferState? day) =>
        new(offer.FeatureKey, eventId, day?.ConfigVersion is { } version ? $"watch_and_win_v{version}" : null);

    OfferCustomParams Progress(WatchAndWinOfferState? day, string? eventId) => OfferCustomParams.Create()
        .Add("step_count", day?.StepCount ?? 0)
        .Add("ads_watched", day?.AdsWatched ?? 0)
        .Add("reached_steps", day?.ClaimedSteps.Count ?? 0)
        .Add("banked_count", WatchAndWinOfferModel.BankedCount(State, eventId));

    OfferCustomParams ViewParams(WatchAndWinOfferView view) =>
        Progress(view.Day, view.Day.EventId).Add("view_id", view.ViewId).Add("open_method", view.OpenMethod);

    void Opened(WatchAndWinOfferView view) =>
        OfferAnalytics.SendViewOpen(ContextFor(view.Day.EventId, view.Day), view.ViewType, ViewParams(view));

    void Shown(string placement, string trigger, OfferCustomParams custom) =>
        OfferAnalytics.SendShown(Context, placement, trigger, null, optionsCount: 1, custom);

    void Settled(WatchAndWinOfferState day, string reason, OfferCustomParams custom) => OfferAnalytics.SendSettled(
        ContextFor(day.EventId, day), reason, WatchAndWinOfferModel.BankedCount(State, day.EventId), custom);
}
