/*
 * Gives live events one entry point for their analytics: each lifecycle method builds the matching
 * event from the run's context and passes it to Send, which hands it to the analytics service.
 * Optional extra parameters travel with the event. Step events may also carry the ad attempt that
 * earned them, added after construction by WithAdAttempt.
 */
using Core.Economy;
using Core.Shop.Data;

namespace Core.Analytics.LiveOps;

/// <summary>Sends the lifecycle analytics that all live events share. Never throws.</summary>
public static class LiveOpsAnalytics
{
    public static void Start(LiveOpsContext ctx, LiveOpsParams? p = null) => Send(new LiveOpsStartEvent(ctx, p));

    /// <summary>
    /// The view type, open method and two flags are the same set that the join and close reports
    /// take, so the three can be compared for one popup.
    /// </summary>
    public static void PopupOpen(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupOpenEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, p));

    public static void PopupJoinClicked(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupJoinClickedEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, p));

    /// <summary>
    /// Adds to the shared popup values whether the animation had finished when the player closed
    /// it.
    /// </summary>
    public static void PopupCloseClicked(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, bool isAnimationFinished,
        LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupCloseClickedEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, isAnimationFinished, p));

    public static void Joined(LiveOpsContext ctx, string? joinMethod, LiveOpsParams? p = null) =>
        Send(new UserJoinedLiveOpsEvent(ctx, joinMethod, p));

    public static void RunStarted(LiveOpsContext ctx, LiveOpsParams? p = null)
    {
        // A missing run id is only logged; the event is still sent, without a usable id.
        if (string.IsNullOrEmpty(ctx.RunId))
            Log.Warning($"[LiveOpsAnalytics] liveops_run_started for {ctx.Name} without a run_id.");
        Send(new LiveOpsRunStartedEvent(ctx, p));
    }

    /// <summary>
    /// Takes both the new total and the step towards it: going from 10 to 15 is progress 15 with
    /// delta 5.
    /// </summary>
    public static void Progress(LiveOpsContext ctx, long progress, long delta, string? gameGuid, LiveOpsParams? p = null) =>
        Send(new LiveOpsProgressEvent(ctx, progress, delta, gameGuid, p));

    /// <summary>
    /// The ad attempt comes last and is optional, so steps reached without an ad can leave it out.
    /// </summary>
    public static void StepReached(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, long? target, LiveOpsParams? p = null,
        string? adAttemptId = null) =>
        Send(WithAdAttempt(new LiveOpsStepReachedEvent(ctx, stepId, stepIndex, stepType, target, p), adAttemptId));

    public static void StepCompleted(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim, IEnumerable<Reward>? rewards,
        string? grantId, LiveOpsParams? p = null, string? adAttemptId = null) =>
        Send(WithAdAttempt(
            new LiveOpsStepCompletedEvent(ctx, stepId, stepIndex, stepType, isAutoClaim, rewards, grantId, p), adAttemptId));

    /// <summary>
    /// Converts shop rewards with Reward.Aggregate and then takes the path of the overload above,
    /// so both kinds are reported alike.
    /// </summary>
    public static void StepCompleted(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim, IEnumerable<ShopReward?>? rewards,
        string? grantId, LiveOpsParams? p = null, string? adAttemptId = null) =>
        StepCompleted(ctx, stepId, stepIndex, stepType, isAutoClaim, Reward.Aggregate(rewards), grantId, p, adAttemptId);

    /// <summary>
    /// Here the ad attempt goes into the event's constructor, which adds the parameter even when it
    /// is null, unlike WithAdAttempt.
    /// </summary>
    public static void ButtonClicked(
        LiveOpsContext ctx, string? viewType, string? button, string? adAttemptId, LiveOpsParams? p = null) =>
        Send(new LiveOpsButtonClickedEvent(ctx, viewType, button, adAttemptId, p));

    public static void RunEnded(
        LiveOpsContext ctx, string? outcome, long? userScore, int? userRank, int? lastStep, LiveOpsParams? p = null) =>
        Send(new LiveOpsRunEndedEvent(ctx, outcome, userScore, userRank, lastStep, p));

    /// <summary>
    /// Rewards granted with this event are kept apart from the flag for a reward that is still
    /// pending.
    /// </summary>
    public static void Completed(
        LiveOpsContext ctx, bool timeFinished, string? outcome, int? userRank, long? userScore, int? lastStep,
        IEnumerable<Reward>? rewardsGrantedHere, bool rewardPending, string? grantId, LiveOpsParams? p = null) =>
        Send(new LiveOpsCompletedEvent(
            ctx, timeFinished, outcome, userRank, userScore, lastStep, rewardsGrantedHere, rewardPending, grantId, p));

    /// <summary>For steps that an ad has earned.</summary>
    public static AnalyticsEvent WithAdAttempt(AnalyticsEvent evt, string? adAttemptId)
    {
        // Null adds no parameter at all. The event is changed in place and returned, so the call
        // can be nested in Send.
        if (adAttemptId != null) evt.AddParameter(new("ad_attempt_id", adAttemptId));
        return evt;
    }

    public static void Send(AnalyticsEvent evt) => TalvenAnalytics.SendEvent(evt);

    /// <summary>
    /// Turns an open cause into the text that the popup methods take as their open method.
    /// </summary>
    public static string Method(OpenCause cause) => LiveOpsOpenMethod.Of(cause);
}
