using Core.Economy;
using Core.Shop.Data;

namespace Core.Analytics.LiveOps;

/// <summary>Sends the lifecycle analytics that all live events share. Never throws.</summary>
public static class LiveOpsAnalytics
{
    public static void Start(LiveOpsContext ctx, LiveOpsParams? p = null) => Send(new LiveOpsStartEvent(ctx, p));

    public static void PopupOpen(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupOpenEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, p));

    public static void PopupJoinClicked(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupJoinClickedEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, p));

    public static void PopupCloseClicked(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, bool isAnimationFinished,
        LiveOpsParams? p = null) =>
        Send(new LiveOpsStartPopupCloseClickedEvent(ctx, viewType, openMethod, hasAnimation, isTutorial, isAnimationFinished, p));

    public static void Joined(LiveOpsContext ctx, string? joinMethod, LiveOpsParams? p = null) =>
        Send(new UserJoinedLiveOpsEvent(ctx, joinMethod, p));

    public static void RunStarted(LiveOpsContext ctx, LiveOpsParams? p = null)
    {
        if (string.IsNullOrEmpty(ctx.RunId))
            Log.Warning($"[LiveOpsAnalytics] liveops_run_started for {ctx.Name} without a run_id.");
        Send(new LiveOpsRunStartedEvent(ctx, p));
    }

    public static void Progress(LiveOpsContext ctx, long progress, long delta, string? gameGuid, LiveOpsParams? p = null) =>
        Send(new LiveOpsProgressEvent(ctx, progress, delta, gameGuid, p));

    public static void StepReached(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, long? target, LiveOpsParams? p = null,
        string? adAttemptId = null) =>
        Send(WithAdAttempt(new LiveOpsStepReachedEvent(ctx, stepId, stepIndex, stepType, target, p), adAttemptId));

    public static void StepCompleted(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim, IEnumerable<Reward>? rewards,
        string? grantId, LiveOpsParams? p = null, string? adAttemptId = null) =>
        Send(WithAdAttempt(
            new LiveOpsStepCompletedEvent(ctx, stepId, stepIndex, stepType, isAutoClaim, rewards, grantId, p), adAttemptId));

    public static void StepCompleted(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim, IEnumerable<ShopReward?>? rewards,
        string? grantId, LiveOpsParams? p = null, string? adAttemptId = null) =>
        StepCompleted(ctx, stepId, stepIndex, stepType, isAutoClaim, Reward.Aggregate(rewards), grantId, p, adAttemptId);

    public static void ButtonClicked(
        LiveOpsContext ctx, string? viewType, string? button, string? adAttemptId, LiveOpsParams? p = null) =>
        Send(new LiveOpsButtonClickedEvent(ctx, viewType, button, adAttemptId, p));

    public static void RunEnded(
        LiveOpsContext ctx, string? outcome, long? userScore, int? userRank, int? lastStep, LiveOpsParams? p = null) =>
        Send(new LiveOpsRunEndedEvent(ctx, outcome, userScore, userRank, lastStep, p));

    public static void Completed(
        LiveOpsContext ctx, bool timeFinished, string? outcome, int? userRank, long? userScore, int? lastStep,
        IEnumerable<Reward>? rewardsGrantedHere, bool rewardPending, string? grantId, LiveOpsParams? p = null) =>
        Send(new LiveOpsCompletedEvent(
            ctx, timeFinished, outcome, userRank, userScore, lastStep, rewardsGrantedHere, rewardPending, grantId, p));

    /// <summary>For steps that an ad has earned.</summary>
    public static AnalyticsEvent WithAdAttempt(AnalyticsEvent evt, string? adAttemptId)
    {
        if (adAttemptId != null) evt.AddParameter(new("ad_attempt_id", adAttemptId));
        return evt;
    }

    public static void Send(AnalyticsEvent evt) => TalvenAnalytics.SendEvent(evt);

    public static string Method(OpenCause cause) => LiveOpsOpenMethod.Of(cause);
}

public sealed class LiveOpsButtonClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsButtonClickedEvent(
        LiveOpsContext ctx, string? viewType, string? button, string? adAttemptId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("view_type", viewType ?? "main"));
        AddParameter(new("button", button ?? ""));
        AddParameter(EventParameter.NullableString("ad_attempt_id", adAttemptId));
    }

    public override string event_name => "liveops_button_clicked";
}

public sealed class LiveOpsCompletedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsCompletedEvent(
        LiveOpsContext ctx, bool timeFinished, string? outcome, int? userRank, long? userScore, int? lastStep,
        IEnumerable<Reward>? rewardsGrantedHere, bool rewardPending, string? grantId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("time_finished", timeFinished));
        AddParameter(new("outcome", outcome ?? "completed"));
        AddParameter(EventParameter.NullableInt("user_rank", userRank));
        AddParameter(EventParameter.NullableInt("user_score", userScore));
        AddParameter(EventParameter.NullableInt("last_step", lastStep));
        AddRewards(rewardsGrantedHere);
        AddParameter(new("reward_pending", rewardPending));
        AddParameter(EventParameter.NullableString("grant_id", grantId));
    }

    public override string event_name => "liveops_completed";

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        AddSampleRewards();
    }
}

public static class LiveOpsOpenMethod
{
    public static string Of(OpenCause cause) => cause == OpenCause.Auto ? "auto" : "manual";
}

public sealed class LiveOpsProgressEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsProgressEvent(LiveOpsContext ctx, long progress, long delta, string? gameGuid, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("progress", progress));
        AddParameter(new("progress_delta", delta));
        AddParameter(EventParameter.NullableString("game_guid", gameGuid));
    }

    public override string event_name => "liveops_progress";
}

public sealed class LiveOpsRunEndedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsRunEndedEvent(
        LiveOpsContext ctx, string? outcome, long? userScore, int? userRank, int? lastStep, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("outcome", outcome ?? "completed"));
        AddParameter(EventParameter.NullableInt("user_score", userScore));
        AddParameter(EventParameter.NullableInt("user_rank", userRank));
        AddParameter(EventParameter.NullableInt("last_step", lastStep));
    }

    public override string event_name => "liveops_run_ended";
}

public sealed class LiveOpsRunStartedEvent(LiveOpsContext ctx, LiveOpsParams? p) : LiveOpsAnalyticsEventBase(ctx, p)
{
    public override string event_name => "liveops_run_started";
}

public sealed class LiveOpsStartEvent(LiveOpsContext ctx, LiveOpsParams? p) : LiveOpsAnalyticsEventBase(ctx, p)
{
    public override string event_name => "liveops_start";
}

public sealed class LiveOpsStartPopupCloseClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupCloseClickedEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial,
        bool isAnimationFinished, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
        AddParameter(new("is_animation_finished", isAnimationFinished));
    }

    public override string event_name => "liveops_start_popup_close_button_clicked";
}

public sealed class LiveOpsStartPopupJoinClickedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupJoinClickedEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
    }

    public override string event_name => "liveops_start_popup_join_button_clicked";
}

public sealed class LiveOpsStartPopupOpenEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStartPopupOpenEvent(
        LiveOpsContext ctx, string? viewType, string? openMethod, bool hasAnimation, bool isTutorial, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddPopup(viewType, openMethod, hasAnimation, isTutorial);
    }

    public override string event_name => "liveops_start_popup_open";
}

public sealed class LiveOpsStepCompletedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStepCompletedEvent(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, bool isAutoClaim,
        IEnumerable<Reward>? rewards, string? grantId, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("step_id", stepId ?? ""));
        AddParameter(EventParameter.NullableInt("step_index", stepIndex));
        AddParameter(new("step_type", stepType ?? "step"));
        AddParameter(new("is_auto_claim", isAutoClaim));
        AddRewards(rewards);
        AddParameter(new("grant_id", grantId ?? ""));
    }

    public override string event_name => "liveops_step_completed";

    public override void PrepareForMetaWrite()
    {
        base.PrepareForMetaWrite();
        AddSampleRewards();
    }
}

public sealed class LiveOpsStepReachedEvent : LiveOpsAnalyticsEventBase
{
    public LiveOpsStepReachedEvent(
        LiveOpsContext ctx, string? stepId, int? stepIndex, string? stepType, long? target, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("step_id", stepId ?? ""));
        AddParameter(EventParameter.NullableInt("step_index", stepIndex));
        AddParameter(new("step_type", stepType ?? "step"));
        AddParameter(EventParameter.NullableInt("target", target));
    }

    public override string event_name => "liveops_step_reached";
}

public sealed class UserJoinedLiveOpsEvent : LiveOpsAnalyticsEventBase
{
    public UserJoinedLiveOpsEvent(LiveOpsContext ctx, string? joinMethod, LiveOpsParams? p)
        : base(ctx, p)
    {
        AddParameter(new("join_method", joinMethod ?? "manual"));
    }

    public override string event_name => "user_joined_liveops";
}
