using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.LiveOps.PowerPlay;
using Core.Lives;
using Core.Notifications;
using Engine.Device;
using Engine.Languages;
using Engine.Loop;

namespace Game.Tests.Notifications;

public sealed class NotificationPlanTests : GameTest
{
    static readonly DateTime s_day = new(2026, 3, 1);

    public NotificationPlanTests() => Platform.Notifications = new SilentNotifications();

    /// <summary>
    /// Each is a time and a kind: plain, evening (moves back), daily or urgent. It is 7:00; the usual time is 20:10.
    /// </summary>
    [Theory]
    [InlineData("07:00 plain", "past")]
    [InlineData("23:30 evening", "22:45")]
    [InlineData("07:30 evening", "past_after_quiet_shift")]
    [InlineData("07:10 plain, 07:20 urgent", "morning_collapse, 08:[12].")]
    [InlineData("23:10 daily", "22:15")]
    [InlineData("20:20 plain", "20:40")] // away from the usual time, also without a reminder
    [InlineData("22:50 daily, 22:40 plain", "08:[12]., 21:40")] // dodged backwards; the reminder is then spaced into the morning
    [InlineData("10:00 plain, 10:30 plain, 11:00 plain", "10:00, 12:00, 14:00")]
    [InlineData("08:00 plain, 10:00 plain, 12:00 plain, 14:00 plain, 17:00 urgent", "08:00, 10:00, 12:00, budget_full, 17:00")]
    public void The_player_is_never_pestered(string proposed, string outcome)
    {
        var candidates = proposed.Split(", ").Select(static (text, i) => Candidate(i + 1, text[..5], text[6..])).ToList();
        var plan = NotificationResolver.Resolve(candidates, new NotifContext(s_day.AddHours(7)), []);
        var found = candidates.Select(c => plan.DroppedList.Find(drop => drop.Candidate == c).Reason ?? $"{c.FireAt:HH:mm}");
        Assert.Matches($"^{outcome}$", string.Join(", ", found));
    }

    [Theory]
    [InlineData("   ", "blank")]
    [InlineData("Level {level}", "unresolved_token")]
    [InlineData("notif.lives.title", "unresolved_key")]
    [InlineData("Bad \uFFFD text", "malformed_text")]
    public void A_broken_text_is_not_sent(string body, string fault) =>
        Assert.Equal("invalid_copy_body_" + fault, NotificationCopyValidator.FindInvalidReason(new("Title 🔔", body, "", "")));

    [Theory]
    [InlineData("2026030109;2026022821", -1)]
    [InlineData("2026030109;2026022809;2026022721", 9)]
    [InlineData("2026030109;2026022809;2026022721;2026022621", 21)]
    [InlineData("2026030109;2026023009;2026022009;x", -1)] // no such day, too old, damaged
    public void The_usual_hour_is_the_most_frequent_of_the_last_week(string history, int hour)
    {
        Config.Set("notif_session_hours", history);
        Assert.Equal(hour, NotifContext.ComputePersonalHour(s_day.AddHours(12)));
    }

    [Theory]
    [InlineData("en")]
    [InlineData("tr")]
    public void Leaving_plans_and_returning_calls_off_what_was_not_shown(string language)
    {
        Localization.Select(Localization.FindLocale(language)!);
        LifeService.Instance.DebugClearLives();
        Leave();
        Assert.Equal("12:31", $"{Planned(1)!.Time:HH:mm}");
        Assert.All(Platform.Notifications.Scheduled, static each => Assert.InRange(each.Time.Hour, 8, 22));

        MoveClock(TimeSpan.FromHours(3));
        ((SilentNotifications)Platform.Notifications).OpenedBy = Planned(1);
        SentEvents.Take();
        App.SetFocus(true);
        Assert.Empty(Platform.Notifications.Scheduled);
        Assert.Equal("lives_refilled", Assert.Single(NotifContext.ReadLedger()).Kind);
        Leave();
        App.SetFocus(true);
        Assert.Single(
            SentEvents.Take(), static sent => sent.StartsWith("notification_open {\"notification_id\":\"lives_refilled\""));
    }

    [Fact]
    public void Every_milestone_is_announced_not_only_the_first()
    {
        for (int i = 0; i < 6; i++)
        {
            Config.Set(MilestoneNotification.PendingKey, 50 * (i + 1));
            Leave();
            Assert.NotNull(Planned(50 + i));
            MoveClock(TimeSpan.FromDays(2));
            App.SetFocus(true);
        }
    }

    [Theory]
    [InlineData("en", 2, "d0_unfinished")]
    [InlineData("tr", 2, "d0_unfinished")]
    [InlineData("en", 55, "dart_night_start dart_night_last_chance power_play_start power_play_last_chance")]
    [InlineData("tr", 55, "dart_night_start dart_night_last_chance power_play_start power_play_last_chance")]
    public void What_is_open_to_the_player_is_reminded_of(string language, int level, string kinds)
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = level;
        Config.Set("notif_daily_budget", 10);
        Config.Set("dart_night_config", """{"dart_night_duration_minutes": 4320}""");
        NotifContext.DebugSeedPersonalHour(15);
        Localization.Select(Localization.FindLocale(language)!);
        MainSequenceService.Instance.ExitInitialPhase();
        DartNightService.Instance.Tick();
        PowerPlayEventController.Instance.Tick();
        Leave();

        Assert.Superset(kinds.Split(' ').ToHashSet(), NotifContext.ReadLedger().Select(static entry => entry.Kind).ToHashSet());
    }

    [Fact]
    public void A_reminder_that_the_system_refuses_costs_no_other()
    {
        LifeService.Instance.DebugClearLives();
        Platform.Notifications = new Picky();
        Leave();
        Assert.Contains("Too many alarms", Assert.Single(TakeProblems()));
        Assert.NotEmpty(Platform.Notifications.Scheduled);
        Assert.Equal(
            Platform.Notifications.Scheduled.Select(static each => each.Id).Order(),
            NotifContext.ReadLedger().Select(static entry => entry.Id).Order());
    }

    static void Leave()
    {
        NotificationManager.Instance.OnSceneLoad(new Scene(UIController.SceneName), SceneLoadMode.Additive);
        App.SetFocus(false);
    }

    static LocalNotification? Planned(int id) => Platform.Notifications.Scheduled.FirstOrDefault(each => each.Id == id);

    static NotificationCandidate Candidate(int id, string time, string kind) =>
        new(id, kind, kind == "urgent" ? NotificationPriority.P1 : NotificationPriority.P3, NotificationChannel.Reminders,
            s_day + TimeSpan.Parse(time), new("Title", "Body text", "", ""))
        {
            IsDaily = kind == "daily",
            QuietShiftTo2245 = kind == "evening",
        };

    /// <summary>Throws at the first.</summary>
    sealed class Picky : SilentNotifications
    {
        bool m_hasThrown;

        public override void Schedule(LocalNotification notification)
        {
            if (m_hasThrown) base.Schedule(notification);
            else
            {
                m_hasThrown = true;
                throw new InvalidOperationException("Too many alarms");
            }
        }
    }
}
