using System.Numerics;
using Core.Boosters;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.Journey;
using Core.Lives;
using Core.Shop.Data;
using Core.UI;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;
using Engine.Content;
using Engine.UI;
using Engine.UI.Widgets;

namespace Game.Tests.UI;

/// <summary>Lives and boosters that ran out.</summary>
public sealed class RefillTests : LosingTest
{
    static Booster BigBall => Assets.Load<Booster>("features/boosters/BigBall");

    static Booster Barrage => Assets.Load<Booster>("features/boosters/Barrage");

    [Theory]
    [InlineData(200, "00:01")]
    [InlineData(604_300, "10:05")]
    [InlineData(3_600_000, "01:00:00")]
    [InlineData(360_000_000, "100:00:00")]
    public void The_time_to_a_life_never_reads_zero(long ms, string text) => Assert.Equal(text, LifeTimeText.Of(ms));

    [Theory]
    [InlineData(0, 400)]
    [InlineData(4, 400)]
    [InlineData(5, 1000)]
    public void A_refill_has_one_price_and_full_lives_cost_nothing(int lives, int coinsLeft)
    {
        Lives.Value = lives;
        Hub.ShowAddLives(true);
        Click(Hub.AddLivesUI, "RefillButton");
        RunSeconds(0.5);
        Assert.Equal((5, coinsLeft, false), (Lives.Value, Coins.Value, Hub.AddLivesUI.IsShown));
    }

    /// <summary>A card has won the hour, and waits for the second one, for which a video was watched.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_hour_of_lives_that_was_won_is_shown_before_any_are_sold(bool isInLevel)
    {
        Config.Set("RA_SessionCount", 2);
        string[] pool = [.. Enumerable.Range(1, 9).Select(static coins => $$"""{"t": 0, "a": {{coins}}, "w": 0}""")];
        pool[0] = $$"""{"t": {{(int)GameResourceType.InfiniteLives}}, "a": 60, "w": 1}""";
        Config.Set("daily_reward_config", $$"""{"daily_reward_cards": [{{string.Join(',', pool)}}]}""");
        CurrentLevel.Value = 35;
        JourneyService.Instance.SetAnimatedThroughLevel(CurrentLevel.Value);
        MainSequenceService.Instance.ExitInitialPhase();
        var cards = DailyRewardEventService.Instance;
        cards.DebugResetEvent();
        Assert.True(cards.SelectCard(2) && cards.CreditPlayAgain(cards.BeginPlayAgain()));
        Lives.Value = 0;

        if (isInLevel) Hub.ShowFailPopup(true);
        else Hub.ShowPlayPopup(true);
        if (isInLevel) Click(Hub.LevelFailUI, "TryAgainButton");
        else Click(Hub.PlayPopup, "PlayButton");
        RunSeconds(3);
        Assert.Equal((true, false), (Hub.DailyRewardResults.IsShown, Hub.AddLivesUI.IsShown));
        Click(Hub.DailyRewardResults, "m_claimButton");
        RunSeconds(5);
        Assert.Equal((true, true, false), (LifeService.Instance.HasUnlimited, Hub.PlayPopup.IsShown, Hub.AddLivesUI.IsShown));
        Assert.True(cards.CanSelectBonusCard);
    }

    [Fact]
    public void Lives_that_are_bought_run_at_once_though_the_disk_is_full()
    {
        Lives.Value = 0;
        string disk = FillDisk();
        IAPService.Instance.Buy("bundle1", null);
        WaitForStore();
        Assert.True(LifeService.Instance.HasUnlimited);

        MakeRoom(disk);
        Assert.InRange(LifeService.Instance.UnlimitedRemainingMs, 50 * 60_000, 60 * 60_000);
        TakeProblems();
    }

    [Fact]
    public void Without_lives_in_the_game_a_player_who_has_none_plays_on()
    {
        Config.Set("lives_enabled", false);
        Lives.Value = 0;
        Hub.ShowPlayPopup(true);
        Click(Hub.PlayPopup, "PlayButton");
        RunSeconds(2);
        Assert.False(Hub.AddLivesUI.IsShown);
        Assert.NotNull(Level);
    }

    [Fact]
    public void The_badge_follows_a_lower_maximum()
    {
        Config.Set("max_lives", 3);
        RunSeconds(1);
        var badge = Hub.MainUI.GetBelow<LivesViewButton>()!.Owner;
        Assert.Equal(("3", false), (badge.FindBelow("Number")!.Get<Text>()!.Value, badge.FindBelow("PlusButton")!.ActiveSelf));
    }

    [Fact]
    public void The_popup_closes_when_the_last_life_has_grown_back()
    {
        LifeService.Instance.DebugRemoveLife();
        Hub.ShowAddLives(true);
        Pass(TimeSpan.FromMinutes(31));
        RunSeconds(0.5);
        Assert.False(Hub.AddLivesUI.IsShown);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_video_pays_exactly_if_it_was_watched_though_its_popup_is_gone(bool isWatched)
    {
        AppLovinMaxService.Instance.RewardedStubEnabled = isWatched;
        Lives.Value = 1;
        Hub.ShowAddLives(true, fromLivesBadge: true);
        Click(Hub.AddLivesUI, "VideoButton");
        Hub.CloseAllPopups();
        FinishVideo();
        Hub.ShowPurchaseBooster(true, BigBall, PurchaseBoosterPopup.SourceBoosterButton);
        Click(Hub.PurchaseBoosterUI, "VideoButton");
        Hub.CloseAllPopups();
        FinishVideo();

        int paid = isWatched ? 1 : 0;
        Assert.Equal((1 + paid, 3 + paid), (Lives.Value, BoosterManager.OwnedCount(BigBall)));
        Assert.Equal(isWatched, BigBall.AdCooldownRemainingMs > 0);
        Assert.False(Hub.FullScreenProgress.IsShown);
    }

    [Fact]
    public void A_second_heart_ends_the_first_flight_and_the_badge_is_let_go()
    {
        Hub.ShowAddLives(true);
        var heart = Part(Hub.AddLivesUI, "FullHeart").Get<Engine.UI.Image>();
        var badge = Hub.MainUI.GetBelow<LivesViewButton>()!;
        List<bool> ends = [];
        for (int i = 0; i < 2; i++) LivesIconFlightFX.Instance!.Play(heart, "+1", onFlightEnded: ends.Add).Forget();
        Assert.True(badge.UpdatesHeld);
        RunSeconds(1.1);
        Assert.Equal([false, true], ends);
        Assert.False(badge.UpdatesHeld);
    }

    [Theory]
    [InlineData(15, 0, "Free", "Tick")]
    [InlineData(16, 2, "Count", "Tick")]
    [InlineData(16, 0, "Plus", "Plus")]
    public void A_tap_arms_a_booster_that_is_free_or_owned_and_sells_any_other(int level, int owned, string before, string after)
    {
        (CurrentLevel.Value, Saved("Int_Booster_Barrage").Value) = (level, owned);
        var slot = ShowSlot();
        Assert.Equal([before], Marks(slot));
        slot.Get<Button>()!.Click();
        Assert.Equal([after], Marks(slot));
        Assert.Equal(after == "Plus", Hub.PurchaseBoosterUI.IsShown);
    }

    [Fact]
    public void An_unlimited_booster_arms_itself_for_as_long_as_it_lasts()
    {
        CurrentLevel.Value = 16;
        var slot = ShowSlot();
        EconomyService.Instance.Grant(GameResourceType.BarrageUnlimited, 10, EconomyTransaction.For("test", PaymentMethod.Admin));
        slot.Get<Button>()!.Click();
        Assert.True(BoosterManager.IsPreLevelArmed(Barrage));
        Assert.Equal("10m 1s", TextOf(Hub.LevelFailUI, "Unlimited"));

        Pass(TimeSpan.FromMinutes(11));
        Assert.False(BoosterManager.IsPreLevelArmed(Barrage));
        Assert.Equal(["Count"], Marks(slot));
    }

    /// <summary>It may be another player's: nobody pays for a booster, or is offered more, because of what the last one did.</summary>
    [Fact]
    public void Another_save_takes_over_no_booster_that_was_chosen_or_used()
    {
        StartLevel(60);
        RunSeconds(1);
        BoosterManager.Add(BigBall, 1);
        BoosterManager.Instance!.Toggle(BigBall);
        BallController.Instance!.LaunchCurrentBall(new Vector3(30, 30, 0));
        Assert.True(DorvoChoiceOfferService.Instance.HasPendingTrigger);
        Hub.ReturnToMainMenu();
        BoosterManager.SetPreLevelArmed(Barrage, on: true, free: true);

        Hub.CloseForReset();
        Hub.ShowLoadingForReset(DorvoChoiceOfferService.Instance.DebugResetEvent, null);
        RunSeconds(2);
        bool isOffered = DorvoChoiceOfferService.Instance.HasPendingTrigger || DorvoChoiceOfferService.Instance.HasEvent;
        Assert.Equal((false, false), (BoosterManager.IsPreLevelArmed(Barrage), isOffered));
    }

    /// <summary>The load ends without a level. What it would show then is an empty one, with no way to the menu.</summary>
    [Fact]
    public void A_save_that_comes_while_a_lost_level_loads_again_leads_to_the_menu()
    {
        StartLevel();
        Level.NotifyLevelQuit();
        RunSeconds(1);
        Click(Hub.LevelFailUI, "TryAgainButton");
        RunFrames(4);
        Hub.CloseForReset();
        Hub.DisableEverythingForReset();
        Hub.ReturnToMainMenu();
        RunSeconds(2);
        Assert.Equal((true, false), (Hub.MainUI.IsActive, Hub.GameplayUI.IsActive));
    }

    static SceneObject ShowSlot()
    {
        Hub.ShowFailPopup(true);
        return Part(Hub.LevelFailUI, "Boosters");
    }

    static string[] Marks(SceneObject slot) =>
        [.. new[] { "Free", "Count", "Plus", "Tick", "Unlimited" }.Where(name => slot.FindBelow(name)!.ActiveSelf)];
}
