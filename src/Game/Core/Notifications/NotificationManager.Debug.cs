using Core.Lives;

namespace Core.Notifications;

/// <summary>For the options panel.</summary>
public sealed partial class NotificationManager
{
    /// <summary>Logs what would be scheduled if the player left now, and why the rest wouldn't.</summary>
    public void DebugLogResolverPlan()
    {
        if (!m_enabled)
        {
            Log.Message("[NotificationManager] Resolver dry-run unavailable (disabled or no platform).");
            return;
        }

        var ctx = NotifContext.Capture();
        var rest = new List<string>();
        var candidates =
            Collect(ctx, (kind, reason) => rest.Add($"SKIP {kind.Name} ({kind.GetType().Name}, base id {kind.Id}): {reason}"));
        var plan = NotificationResolver.Resolve(candidates, ctx, NotifContext.ReadLedger());
        rest.InsertRange(0, plan.DroppedList.Select(
            static drop => $"DROP {drop.Candidate.Kind} (id {drop.Candidate.Id}, {drop.Candidate.Priority}) "
            + $"at {drop.Candidate.FireAt:MM-dd HH:mm}: {drop.Reason} — {DescribeDropReason(drop.Reason)} "
            + $"{Quote(drop.Candidate.Copy)}"));
        var winners = plan.Winners.Select(static c => $"WIN  {c.FireAt:MM-dd HH:mm} {c.Kind} (id {c.Id}, {c.Priority}, "
            + $"channel {s_channels[(int)c.Channel].Id}) [{c.Copy.Family}/{c.Copy.Variant}]\n       {Quote(c.Copy)}");
        string[] lines =
        [
            $"DRY-RUN @ {ctx.Now:yyyy-MM-dd HH:mm} — if the game closed now:",
            .. DescribeState(ctx),
            "WOULD SCHEDULE (WIN = candidate survived every resolver rule):",
            .. winners.DefaultIfEmpty("(nothing would be scheduled)"),
            "NOT SCHEDULED / OTHER CONFIGURED TYPES:",
            "     DROP = collector emitted a candidate, but the resolver discarded it",
            "     SKIP = collector did not emit a candidate because its trigger was ineligible",
            .. rest.DefaultIfEmpty("(none; every configured candidate survived)"),
        ];
        Log.Message("[NotificationManager] " + string.Join("\n  ", lines));
    }

    public void DebugScheduleTestNotification(int seconds)
    {
        var time = Engine.Loop.Time.LocalNow.DateTime.AddSeconds(seconds);
        Schedule(TestNotificationId, NotificationCopy.GameTitle ?? "",
            $"Test notification — fires ~{seconds}s after you lock the screen. 🔔", time, NotificationChannel.Reminders);
        Log.Message($"[NotificationManager] TEST notification scheduled for {time:HH:mm:ss}. Lock the screen / background the "
            + "app now. If nothing appears, permission is probably not granted.");
    }

    static string Quote(NotificationCopy copy) => $"title=\"{copy.Title}\" body=\"{copy.Body}\"";

    static string[] DescribeState(NotifContext ctx)
    {
        var lives = LifeService.Instance;
        return
        [
            $"state: level={ctx.CurrentLevel}, lives={lives.Lives}/{lives.MaxLives}{(lives.HasUnlimited ? " (unlimited)" : "")}, "
                + $"personalHour={(ctx.PersonalHour < 0 ? "none (20:00-20:59 default)" : ctx.PersonalHour)}, "
                + $"budget={NotifContext.DailyBudget}/day",
            $"fails: consecutive={ctx.ConsecutiveFails}, lastFailedLevel={ctx.LastFailedLevel}, "
            + $"lastActionWasFail={ctx.LastActionWasFail}, "
                + $"milestonePending={MilestoneNotification.Pending}, installDay={ctx.IsInstallDay}",
        ];
    }

    static string DescribeDropReason(string reason) =>
        reason.Replace("invalid_copy_title_", "").Replace("invalid_copy_body_", "") switch
        {
            "blank" => "localized copy was empty or generation failed",
            "localization_failed" => "localization returned an error instead of displayable copy",
            "unresolved_key" => "a localization key leaked through without being resolved",
            "unresolved_token" => "a Smart Format variable was left unresolved",
            "malformed_text" => "copy contained invalid Unicode or replacement characters",
            "past" => "natural fire time was not in the future",
            "past_after_quiet_shift" => "quiet-hours adjustment landed at or before now",
            "past_after_clamp" => "night-owl adjustment landed at or before now",
            "past_after_dodge" => "personal-window conflict adjustment landed at or before now",
            "budget_full" => "the calendar day's notification budget was already full",
            "superseded_dart_night_start" => "Dart Night Start replaces that day's daily",
            "superseded_power_play_start" => "Varir Izov Start replaces that day's daily",
            "superseded_higher_milestone" => "a higher pending milestone replaces it",
            "superseded_d0" => "install-day Unfinished Business replaces that day's daily/LI1",
            "superseded_teaser" => "Win Streak Teaser replaces the LI1 reminder",
            "superseded_milestone" => "the milestone notification replaces that day's daily",
            "morning_collapse" => "another quiet-hours candidate won that morning slot",
            "ledger_kind_daily" => "Lives Refilled was already counted for that calendar day",
            "deadline_passed" => "a resolver shift pushed it past the moment it was for",
            _ => "resolver rule " + reason,
        };
}
