/*
 * Builds and sends the analytics of the ladder: the day's start, its reached and claimed steps,
 * its end, and the views and menu button that show it. The rest of the service calls in at each
 * change of the day, while the screens call the Notify, Open and Close methods. The senders share
 * ContextFor for the offer's identity and Progress for the counters. The StartedSent,
 * ExpiredEventSent and SettledSent flags live in the saved state, so a restart doesn't repeat
 * those events.
 */
using System.Text.Json.Nodes;
using Core.Analytics;
using Core.Analytics.Offers;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The analytics events of a day and its views. What is sent once a day is saved as sent before it goes out.</summary>
public sealed partial class WatchAndWinOfferService
{
    const string StepType = "free";

    /// <summary>
    /// Set by NotifyScreenOpening and used up by OpenMainView, which puts it back to Manual; an
    /// opening that wasn't announced therefore counts as manual.
    /// </summary>
    OpenCause m_nextOpenCause;
    /// <summary>
    /// The day whose button is being seen now, or null while none is.
    /// </summary>
    string? m_menuShownEventId;
    WatchAndWinOfferView? m_resultsView;

    public void NotifyScreenOpening(OpenCause cause) => m_nextOpenCause = cause;

    /// <returns>Null without a day.</returns>
    public WatchAndWinOfferView? OpenMainView()
    {
        if (!HasEvent) return null;
        // The view keeps the state it opened with, and CloseView reports from that one even if the
        // service has since moved to another day.
        var view = new WatchAndWinOfferView(OfferViewReport.Main, OfferTriggers.Of(m_nextOpenCause), State);
        m_nextOpenCause = OpenCause.Manual;
        if (ShouldShowMenuIcon) SendShown("popup", view.OpenMethod, Progress(State, EventId).Add("view_id", view.ViewId));
        SendViewOpen(view);
        return view;
    }

    public void CloseView(WatchAndWinOfferView? view)
    {
        if (view != null) OfferAnalytics.SendViewClose(ContextFor(view.Day.EventId, view.Day), view.ViewType, ViewParams(view));
    }

    public void NotifyResultsOpened()
    {
        // A second call while a view is open does nothing, and neither does an empty bank. The
        // first banked step decides which day the view is reported under.
        if (m_resultsView != null || State.BankedSteps is not [var first, ..]) return;
        // If that day is no longer on record, a bare state with its id keeps the reports tied to
        // the right event.
        m_resultsView = new(OfferViewReport.Results, OfferTriggers.Of(OpenCause.Auto),
            DayFor(first.EventId) ?? new() { EventId = first.EventId });
        SendViewOpen(m_resultsView);
    }

    public void NotifyResultsClosed()
    {
        var view = m_resultsView;
        m_resultsView = null;
        CloseView(view);
    }

    /// <summary>May be called in every frame: each stretch in which a day's button is seen counts once.</summary>
    public void ReportMenuFace(bool visible)
    {
        // With the button visible for 100 frames of one day, the first sends and the other 99
        // return below. Hiding it stores null, so the next showing is sent again.
        string? shown = visible && HasEvent ? EventId : null;
        if (shown == m_menuShownEventId) return;
        m_menuShownEventId = shown;
        if (shown != null)
        {
            // A state without a roll time falls back to the start of its window.
            SendShown("main_menu", OfferMenuVisits.TriggerFor(State.RolledAtMs > 0 ? State.RolledAtMs : StartMs),
                Progress(State, EventId));
        }
    }

    /// <summary>
    /// The items are parsed back into a node so that they nest as an array instead of an escaped
    /// string. Step numbers start at 0, as in the bank and the step reports.
    /// </summary>
    static string StepsJson(List<WatchAndWinOfferStepDto> steps) => new JsonArray(
    [
        .. steps.Select(static (step, index) => new JsonObject
        {
            ["step_number"] = index,
            ["ads_required"] = step.AdsRequired,
            ["items"] = JsonNode.Parse(OfferItems.FromShopRewards(step.ToShopRewards()).ItemsJson ?? "[]"),
        }),
    ]).ToJsonString();

    /// <summary>
    /// The last argument names the configuration, such as watch_and_win_v3 for version 3, and is
    /// null when the day has no version.
    /// </summary>
    OfferContext ContextFor(string? eventId, WatchAndWinOfferState? day) =>
        new(FeatureKey, eventId, day?.ConfigVersion is { } version ? $"watch_and_win_v{version}" : null);

    /// <summary>
    /// The counters come from the given day, but the bank is read from the current State, since
    /// that is where the steps of an earlier day also wait. A null day gives zeros for its own
    /// counters.
    /// </summary>
    OfferCustomParams Progress(WatchAndWinOfferState? day, string? eventId) => OfferCustomParams.Create()
        .Add("step_count", day?.StepCount ?? 0)
        .Add("ads_watched", day?.AdsWatched ?? 0)
        .Add("reached_steps", day?.ClaimedSteps.Count ?? 0)
        .Add("banked_count", WatchAndWinOfferModel.BankedCount(State, eventId));

    OfferCustomParams ViewParams(WatchAndWinOfferView view) =>
        Progress(view.Day, view.Day.EventId).Add("view_id", view.ViewId).Add("open_method", view.OpenMethod);

    void SendViewOpen(WatchAndWinOfferView view) =>
        OfferAnalytics.SendViewOpen(ContextFor(view.Day.EventId, view.Day), view.ViewType, ViewParams(view));

    void SendShown(string placement, string trigger, OfferCustomParams custom) =>
        OfferAnalytics.SendShown(ContextFor(EventId, State), placement, trigger, null, optionsCount: 1, custom);

    /// <summary>
    /// Called for a new day, and with migrated set for a loaded day whose start was never marked as
    /// sent.
    /// </summary>
    void SaveAndSendStarted(bool migrated)
    {
        State.StartedSent = true;
        Save();
        OfferAnalytics.SendStarted(ContextFor(EventId, State), Progress(State, EventId)
            .Add("steps_json", StepsJson(State.Steps)).Add("run_number", State.RunCount).Add("duration_ms", EndMs - StartMs)
            .Add("window_end_ms", EndMs).Add("migrated", migrated ? 1 : 0));
    }

    void SendStepReached(WatchAndWinOfferBankedStep step, string? viewId)
    {
        int index = step.StepNumber ?? 0;
        OfferAnalytics.SendStepReached(ContextFor(EventId, State), index, StepType, GetStepAdsRequired(index),
            Progress(State, EventId).Add("view_id", viewId)
                .Add("earned_items_json", OfferItems.FromShopRewards(step.Rewards).ItemsJson),
            step.AdAttemptId);
    }

    /// <summary>
    /// An automatic claim has no view id, because the player saw no results popup.
    /// </summary>
    void SendStepClaimed(WatchAndWinOfferBankedStep step, WatchAndWinOfferState? day, bool isAutoClaim) =>
        OfferAnalytics.SendStepClaimed(ContextFor(step.EventId, day), step.StepNumber, StepType,
            OfferItems.FromShopRewards(step.Rewards), isAutoClaim, step.GrantId,
            Progress(day, step.EventId).Add("view_id", isAutoClaim ? null : m_resultsView?.ViewId)
                .Add("claim_method", "ad").Add("ad_placement", AdPlacement),
            step.AdAttemptId);

    void SaveAndSendExpired()
    {
        // Both flags are read before they are overwritten, so an event that went out earlier is
        // skipped while the other is still sent.
        var (hadSentExpired, hadSentSettled) = (State.ExpiredEventSent, State.SettledSent);
        State.ExpiredEventSent = State.SettledSent = true;
        Save();
        if (!hadSentExpired) OfferAnalytics.SendExpired(ContextFor(EventId, State), Progress(State, EventId));
        if (!hadSentSettled) SendSettled(State, "expired", Progress(State, EventId));
    }

    /// <summary>A finished day counts as settled when its last step is paid, before or after its end.</summary>
    void TrySettleAllClaimed(WatchAndWinOfferState? day)
    {
        // A null day fails this pattern as well, so callers may pass what DayFor returned.
        if (day is not { SettledSent: false, AllStepsClaimed: true }) return;
        // Steps count as claimed once reached, so the bank must be checked too. With two steps
        // waiting, the first payment leaves one and returns here; the second leaves none and the
        // event goes out.
        if (WatchAndWinOfferModel.BankedCount(State, day.EventId) > 0) return;
        day.SettledSent = true;
        Save();
        SendSettled(day, "all_steps_claimed", Progress(day, day.EventId));
    }

    void SendSettled(WatchAndWinOfferState day, string reason, OfferCustomParams custom) =>
        OfferAnalytics.SendSettled(ContextFor(day.EventId, day), reason, WatchAndWinOfferModel.BankedCount(State, day.EventId),
            custom);
}
