using System.Globalization;
using System.Text.RegularExpressions;
using Core.Boosters;
using Core.Economy;
using Core.Gameplay.UI;
using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.TroubleTrap;
using Core.LiveOps.WelcomeBack;
using Core.Lives;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using Engine.Content;
using Engine.Loop;
using Game.Tests.Events;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace Game.Tests.Clocks;

/// <summary>
/// Whatever lasts keeps its length while the machine's clock is wrong. What that is isn't listed: the running events and offers are
/// found among the services, and all countdowns, limits and cooldowns as times in the save that lie ahead.
/// </summary>
public sealed partial class WrongClockTests : LiveOpsTest
{
    const long Minute = TimeSpan.MillisecondsPerMinute;

    /// <summary>For whatever runs while the clock is wrong, besides the frames that notice it.</summary>
    const long Tolerance = 5_000;

    static LifeService Lives => LifeService.Instance;

    static ILiveOpsFeature[] Features => [.. Service.Services.OfType<ILiveOpsFeature>()];

    [Fact]
    public void Every_event_and_offer_is_covered()
    {
        BeginEverything();
        Assert.DoesNotContain(Features, static feature => feature.IsFeatureEnabled && !feature.HasActiveEvent);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(-1, false)]
    [InlineData(24 * 400, false)]
    [InlineData(-24 * 400, false)]
    [InlineData(24 * 400, true)]
    [InlineData(-24 * 400, true)]
    public void A_moment_changes_nothing(int hours, bool betweenTwoRuns)
    {
        BeginEverything();
        var before = ReadWhatIsLeft();
        SetClock(TimeSpan.FromHours(hours));
        if (betweenTwoRuns) QuitAndStart();
        RunEverything();
        SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft());
        Assert.False(WelcomeBackService.Instance.HasPendingReward);
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(24, false)]
    [InlineData(24 * 400, false)]
    [InlineData(1, true)]
    [InlineData(24, true)]
    [InlineData(24 * 400, true)]
    public void What_began_while_the_clock_was_ahead_lasts_as_long_as_ever(int hours, bool isRightAfterReboot)
    {
        Reboot(clockSetBy: TimeSpan.FromHours(hours));
        BeginEverything();
        Lives.DebugStopUnlimited();
        Lives.DebugClearLives();
        var before = ReadWhatIsLeft();
        if (isRightAfterReboot) Reboot(clockSetBy: TimeSpan.FromHours(-hours));
        else SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft());

        // The clock stays so, and is followed in the end.
        Pass(TimeSpan.FromMinutes(20));
        Pass(TimeSpan.FromMinutes(10));
        Assert.Equal(1, Lives.Lives);
        Assert.Equal(Time.Provider.GetUtcNow(), Time.UtcNow);
        AssertSame(before, ReadWhatIsLeft(), passedMs: 30 * Minute);
        Pass(TimeSpan.FromDays(1));
        Assert.Equal(RewardedContinueAllowance.MaxUses, RewardedContinueAllowance.UsesLeft);
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(-24 * 400)]
    public void What_is_bought_while_the_clock_is_behind_remains_and_the_time_away_has_passed(int hours)
    {
        Lives.DebugRemoveLife();
        Lives.DebugRemoveLife();
        Reboot(TimeSpan.FromHours(1), clockSetBy: TimeSpan.FromHours(hours));
        Grant(GameResourceType.BarrageUnlimited, 60);
        SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        Assert.Equal(5, Lives.Lives);
        Assert.InRange(PreLevelUnlimitedApplier.RemainingMs(GameResourceType.BarrageUnlimited), 60 * Minute - Tolerance, 60 * Minute);
    }

    /// <summary>As on a machine without its battery, whose first start of the game this is.</summary>
    [Fact]
    public void What_began_in_the_year_2000_goes_on_today()
    {
        var (clock, behind) = (Time.Provider, TimeSpan.FromDays(26 * 364));
        App.Shutdown();
        SetClock(-behind);
        App.DataFolder = PathOf("new");
        StartAgain();
        StartGame(clock);
        BeginEverything();
        var left = Features.Where(static feature => feature.HasActiveEvent).ToDictionary(static f => f, static f => f.RemainingMs);
        SetClock(behind);
        RunEverything();
        Pass(TimeSpan.FromMinutes(20));
        Assert.Equal(clock.GetUtcNow(), Time.UtcNow);
        Assert.All(left, static pair => Assert.InRange(pair.Key.RemainingMs - pair.Value + 20 * Minute, -Tolerance, Tolerance));
    }

    [Theory]
    [InlineData(-3, false)]
    [InlineData(-24 * 30, false)]
    [InlineData(-24 * 30, true)]
    [InlineData(24 * 30, true)]
    public void A_clock_that_is_set_for_good_changes_no_length(int hours, bool isRebooted)
    {
        BeginEverything();
        var before = ReadWhatIsLeft();
        string[] closed = [.. Features.Where(static feature => !feature.HasActiveEvent).Select(static feature => feature.FeatureKey)];
        SetClock(TimeSpan.FromHours(hours));
        RunEverything();
        if (isRebooted) Reboot();
        Pass(TimeSpan.FromMinutes(20));
        AssertSame(before, ReadWhatIsLeft(), passedMs: 20 * Minute);
        Assert.Equal(closed, Features.Where(static feature => !feature.HasActiveEvent).Select(static feature => feature.FeatureKey));
    }

    [Theory]
    [InlineData(3, true, 0)]
    [InlineData(3, true, 10)]
    [InlineData(24 * 400, true, 0)]
    [InlineData(-3, true, 0)]
    [InlineData(-24 * 400, false, 10)]
    public void A_clock_that_is_put_right_after_the_boot_tells_how_long_the_machine_was_off(
        int hours, bool byNetwork, int minutesLater)
    {
        BeginEverything();
        Lives.DebugStopUnlimited();
        Lives.DebugClearLives();
        var before = ReadWhatIsLeft();
        if (byNetwork) NetworkHasSetClock = false;
        Reboot(TimeSpan.FromHours(4), clockSetBy: TimeSpan.FromHours(hours));
        RunEverything();
        Pass(TimeSpan.FromMinutes(minutesLater));
        SetClock(TimeSpan.FromHours(-hours));
        if (byNetwork) NetworkHasSetClock = true;
        RunEverything();
        Assert.Equal(Lives.MaxLives, Lives.Lives);
        AssertSame(before, ReadWhatIsLeft(), passedMs: (240 + minutesLater) * Minute);
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(-24)]
    [InlineData(-24 * 30)]
    public void A_clock_that_is_set_back_gives_no_second_card_or_free_spin_on_one_day(int hours)
    {
        // On Wednesdays the wheel turns as well.
        QuitAndStart(TimeSpan.FromDays(2));
        Config.Set("ab_dailyreward_adpick_enabled", false);
        Config.Set("RA_SessionCount", 5);
        Level = 91;
        PassFirstLevelOfLaunch();
        Assert.Equal((true, true), Draw());
        SetClock(TimeSpan.FromHours(hours));
        for (int i = 0; i < 4; i++)
        {
            Pass(TimeSpan.FromMinutes(20));
            Assert.Equal((false, false), Draw());
        }

        Pass(TimeSpan.FromDays(1));
        Assert.True(Draw().Card);

        static (bool Card, bool Spin) Draw()
        {
            RunEverything();
            var (cards, wheel) = (DailyRewardEventService.Instance, PushTheTempoService.Instance);
            var drawn = (cards.SelectCard(0), wheel.IsNextSpinFree && wheel.CommitFreeSpin());
            cards.ConsumePendingRevealRewards();
            wheel.ClaimBankedRewards(isAutoClaim: false);
            wheel.DebugEndEventNow();
            return drawn;
        }
    }

    /// <summary>Another device, or an older version that didn't notice, had its clock ahead by a year.</summary>
    [Fact]
    public void A_pause_never_has_more_left_than_its_whole_length()
    {
        Level = 91;
        PassFirstLevelOfLaunch();
        RunEverything();
        var ahead = Time.UtcNow.AddYears(1);
        var keys = new List<string>();
        Config.GetKeys(keys);
        foreach (string key in keys)
        {
            string value = Config.Get(key, "")!;
            if (CooldownEnd().IsMatch(value))
                Config.Set(key, CooldownEnd().Replace(value, $"${{name}}{ahead.ToUnixTimeMilliseconds()}"), ConfigFlags.Synced);
        }

        var bigBall = Assets.Load<Booster>("features/boosters/BigBall");
        Config.Set(bigBall.AdCooldownKey, ahead.ToUnixTimeMilliseconds(), ConfigFlags.Synced);
        Config.Set("shop_ad_offer_last_watched_utc", $"{ahead.UtcTicks}", ConfigFlags.Synced);
        QuitAndStart();
        RunEverything();
        Assert.True(PowerPlayEventController.Instance.CanStartSession);
        Assert.Equal(0, TroubleTrapEventController.Instance.RejoinCooldownRemainingMs);
        Assert.False(DorvoChoiceOfferService.Instance.IsCoolingDown);
        Assert.True(ShopAdOffer.IsReady);
        Assert.Equal(0, bigBall.AdCooldownRemainingMs);
    }

    /// <summary>Else the ranks would stay as they are until the date that the clock had shown.</summary>
    [Fact]
    public void Ranks_are_asked_for_anew_after_the_clock_was_put_right()
    {
        Reboot(clockSetBy: TimeSpan.FromDays(400));
        var cache = new LeaderboardCache(Assert.Fail);
        var taken = cache.TakeAsync(new(new LeaderboardPlayer(), null, null, null), Time.UtcNow.UtcDateTime.AddDays(-400));
        Patience.Until(() => taken.IsCompleted, static () => RunFrames(1, 0));
        Assert.True(cache.IsCurrent);
        SetClock(TimeSpan.FromDays(-400));
        RunEverything();
        Pass(TimeSpan.FromMinutes(20));
        Assert.False(cache.IsCurrent);
    }

    [Fact]
    public void A_night_asleep_has_passed()
    {
        Lives.DebugClearLives();
        BeginEverything();
        var before = ReadWhatIsLeft();
        Sleep(TimeSpan.FromMinutes(100));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft(), passedMs: 100 * Minute);
    }

    static void Grant(GameResourceType type, int amount) =>
        EconomyService.Instance.Grant(type, amount, EconomyTransaction.For("test", PaymentMethod.Free));

    /// <summary>All that a player can have at once. An event or offer that doesn't begin by itself is begun here.</summary>
    void BeginEverything()
    {
        Config.Set("RA_SessionCount", 5);
        Level = 91;
        PassFirstLevelOfLaunch();
        RunEverything();
        PowerPlayEventController.Instance.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
        TroubleTrapEventController.DebugKeepOpen = true;
        TroubleTrapEventController.Instance.Tick();
        TroubleTrapEventController.Instance.Join();
        PushTheTempoService.Instance.DebugStartEvent(600, slot: 0);
        DorvoChoiceOfferService.Instance.OnLevelStarted(Level);
        DorvoChoiceOfferService.Instance.DebugTriggerNow(0);
        DynamicDorvoChoiceOfferService.Instance.DebugTriggerNow(0);
        Lives.ActivatePendingUnlimited();
        Grant(GameResourceType.InfiniteLives, 600);
        Grant(GameResourceType.BarrageUnlimited, 600);
        Grant(GameResourceType.TimedNoAds, 600);
        while (RewardedContinueAllowance.UsesLeft > 0) RewardedContinueAllowance.Consume();
        RunEverything();
    }

    static void RunEverything()
    {
        for (int i = 0; i < 3; i++)
        {
            foreach (var feature in Features) feature.Tick();
            RunFrames(1, 1.1);
        }
    }

    /// <summary>Milliseconds by name.</summary>
    static Dictionary<string, long> ReadWhatIsLeft()
    {
        long now = Time.UtcNow.ToUnixTimeMilliseconds();
        var left = Features.Where(static feature => feature.HasActiveEvent)
            .ToDictionary(static feature => feature.FeatureKey, static feature => feature.RemainingMs);
        var keys = new List<string>();
        Config.GetKeys(keys);
        foreach (string key in keys.Where(static key => !key.StartsWith("game_clock", StringComparison.Ordinal)))
        {
            string name = "";
            foreach (Match match in NameOrTime().Matches(Config.Get(key, "")!))
            {
                if (match.Value[0] == '"') name = match.Value;
                else if (long.Parse(match.Value, CultureInfo.InvariantCulture) - now is > 0 and var ms) left[key + name] = ms;
            }
        }

        return left;
    }

    static void AssertSame(Dictionary<string, long> before, Dictionary<string, long> after, long passedMs = 0)
    {
        Assert.True(before.Count > 20, $"Only {before.Count} things are running.");
        var wrong =
            from pair in before
            let expected = pair.Value - passedMs
            where expected > Tolerance && Math.Abs(after.GetValueOrDefault(pair.Key) - expected) > Tolerance
            select $"{pair.Key}: {TimeSpan.FromMilliseconds(expected)} became {TimeSpan.FromMilliseconds(after.GetValueOrDefault(pair.Key))}";
        Assert.Empty(wrong);
    }

    [GeneratedRegex("""
        "[^"]*"|(?<![\w.-])1\d{12}(?!\w)
        """)]
    private static partial Regex NameOrTime();

    [GeneratedRegex("""
        (?<name>"\w*Cooldown\w*Ms":)\d+
        """)]
    private static partial Regex CooldownEnd();
}
