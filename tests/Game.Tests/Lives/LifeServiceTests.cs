using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Core.Lives;
using Core.Shop.Data;

namespace Game.Tests.Lives;

public sealed class LifeServiceTests : GameTest
{
    static readonly EconomyTransaction s_test = EconomyTransaction.For("test", PaymentMethod.Free);

    static LifeService Lives => LifeService.Instance;

    static double MinutesToFull => Math.Round(Lives.TimeToFull.TotalMinutes, 1);

    [Fact]
    public void An_attempt_costs_one_life_which_grows_back()
    {
        Lives.BeginLevel();
        Lives.OnLevelFailed();
        Lives.OnLevelQuit();
        Assert.Equal(4, Lives.Lives);
        Lives.BeginLevel();
        Lives.OnLevelWon();
        Lives.OnLevelQuit();
        Assert.Equal(4, Lives.Lives);

        Pass(TimeSpan.FromMinutes(18));
        Assert.Equal(12, MinutesToFull);
        KillAndStart();
        Pass(TimeSpan.FromMinutes(47)); // two periods, but only one life is missing
        Assert.Equal((5, false), (Lives.Lives, Lives.IsRegenerating));
        Assert.StartsWith("income {\"income_life\":1,\"source\":\"life_regen\"", Assert.Single(SentEvents.Take()));
    }

    [Fact]
    public void Buying_a_life_uses_up_the_periods_that_passed_and_keeps_the_present_one()
    {
        Spend(GameResourceType.Life, 4);
        MoveClock(TimeSpan.FromMinutes(40)); // one has grown back, unnoticed yet
        Grant(GameResourceType.Life, 1);
        RunFrames(1, 1.1);
        Assert.Equal((2, 20 + 2 * 30), (Lives.Lives, MinutesToFull));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_life_that_comes_back_while_another_is_earned_replaces_the_next_lost_one(bool isLostByQuitting)
    {
        Grant(GameResourceType.Life, 1);
        KillAndStart();
        if (isLostByQuitting)
        {
            AttemptService.Instance.Begin(1);
            QuitAndStart(TimeSpan.FromMinutes(10));
        }
        else
        {
            Spend(GameResourceType.Life, 1);
            Assert.Equal(4, Lives.Lives);
        }

        RunFrames(2, 1.1);
        Assert.Equal(5, Lives.Lives);
        Spend(GameResourceType.Life, 1);
        RunFrames(2, 1.1);
        Assert.Equal(4, Lives.Lives);
    }

    [Theory]
    [InlineData(5, 10, 4, 20)] // the next life comes when it would have, had the player given up
    [InlineData(5, 40, 5, 0)] // it has come already
    [InlineData(3, 10, 2, 20 + 2 * 30)]
    public void Ending_the_program_in_a_level_costs_what_giving_up_costs(
        int before, int minutesAway, int after, double minutesToFull)
    {
        if (before < 5) Spend(GameResourceType.Life, 5 - before);
        AttemptService.Instance.Begin(1);
        QuitAndStart(TimeSpan.FromMinutes(minutesAway));
        Assert.Equal((after, minutesToFull), (Lives.Lives, MinutesToFull));

        // Lives keep regenerating at the usual pace, and nothing is charged again.
        QuitAndStart(TimeSpan.FromMinutes(minutesToFull > 30 ? 30 : 0));
        Assert.Equal(Math.Max(minutesToFull - 30, Math.Min(minutesToFull, 30)), MinutesToFull);
    }

    [Fact]
    public void Looking_away_and_coming_back_costs_nothing()
    {
        AttemptService.Instance.Begin(1);
        Engine.Loop.App.SetFocus(false);
        Engine.Loop.App.SetFocus(true);
        KillAndStart();
        Assert.Equal(5, Lives.Lives);
    }

    [Theory]
    [InlineData(true, null, 5)]
    [InlineData(true, 0, 5)]    // before the note of the open attempt is taken back
    [InlineData(true, 2, 5)]
    [InlineData(false, 2, 4)]
    public void A_level_that_is_won_without_focus_costs_nothing_when_the_program_ends(bool isWon, int? killedAfter, int after)
    {
        AttemptService.Instance.Begin(1);
        Engine.Loop.App.SetFocus(false);
        if (isWon) AttemptService.Instance.End(EndCause.Won, new LevelWin { Level = 1, AttemptId = CurrentAttempt.Id! });
        if (killedAfter is > 0 and var seconds) Pass(TimeSpan.FromSeconds(seconds));
        if (killedAfter != null) KillAndStart();
        else QuitAndStart();

        Assert.Equal(after, Lives.Lives);
    }

    [Fact]
    public void Unlimited_time_adds_up_spares_lives_and_ends_with_all_of_them()
    {
        var listener = new UnlimitedListener();
        Service.EventManager.AddListener(listener);
        Spend(GameResourceType.Life, 3);
        Grant(GameResourceType.InfiniteLives, 10);
        Grant(GameResourceType.InfiniteLives, 60);
        Assert.Equal([600, 4200], listener.Seconds);
        Lives.BeginLevel();
        Lives.OnLevelFailed();
        AttemptService.Instance.Begin(1);
        QuitAndStart(TimeSpan.FromMinutes(30));
        Assert.Equal((5, 40 * 60_000), (Lives.Lives, Lives.UnlimitedRemainingMs));

        SentEvents.Take();
        Lives.AddLife(-3);
        Pass(TimeSpan.FromMinutes(90));
        Assert.False(Lives.HasUnlimited);
        Assert.Contains(
            "\"spending_lives_unlimited\":70,\"source\":\"lives_unlimited_expired\",\"source_id\":\"2026-01-05T11:10:00Z\"",
            Assert.Single(SentEvents.Take()));
        Pass(TimeSpan.FromMinutes(1));
        Assert.Empty(SentEvents.Take());
    }

    [Fact]
    public void What_a_reward_screen_holds_back_begins_when_its_icon_lands_or_at_the_next_start()
    {
        foreach (bool isKilled in (bool[])[false, true])
        {
            var deferral = TimedRewards.DeferActivation();
            Grant(GameResourceType.InfiniteLives, 15);
            Grant(GameResourceType.BarrageUnlimited, 15);
            Assert.False(Lives.HasUnlimited || PreLevelUnlimitedApplier.IsActiveForBooster(GameResourceType.Barrage));
            if (isKilled)
            {
                KillAndStart();
            }
            else
            {
                deferral.Dispose();
                deferral.Dispose();
                TimedRewards.ActivateBanked(GameResourceType.InfiniteLives);
                TimedRewards.ActivateBanked(GameResourceType.BarrageUnlimited);
            }

            Assert.Equal((15 * 60_000, 15 * 60_000),
                (Lives.UnlimitedRemainingMs, PreLevelUnlimitedApplier.RemainingMs(GameResourceType.BarrageUnlimited)));
            Pass(TimeSpan.FromMinutes(16));
        }
    }

    [Fact]
    public void Switched_off_lives_are_neither_lost_nor_sold()
    {
        Config.Set("lives_enabled", false);
        Lives.BeginLevel();
        Lives.OnLevelFailed();
        Assert.False(EconomyService.Instance.TryPurchase(
            GameResourceType.Coin, 100, [new(GameResourceType.Life, 1)], s_test.Clone(), out _));
        Assert.Equal((5, 1000), (Lives.Lives, EconomyService.Instance.GetBalance(GameResourceType.Coin)));
        Assert.True(Lives.CanPlay);
    }

    static void Grant(GameResourceType type, long amount) => EconomyService.Instance.Grant(type, amount, s_test.Clone());

    static void Spend(GameResourceType type, long amount) => EconomyService.Instance.TrySpend(type, amount, s_test.Clone());

    sealed class UnlimitedListener : IEventHandler<UnlimitedLivesStartEvent>
    {
        public List<double> Seconds { get; } = [];

        public void OnEventReceived(ref UnlimitedLivesStartEvent evt) => Seconds.Add(evt.DurationSeconds);
    }
}
