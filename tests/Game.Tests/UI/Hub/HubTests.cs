using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.Lives;
using Core.Shop.Data;
using Core.UI;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class HubTests : HubTest
{
    [Theory]
    [InlineData(1, false, false)]       // the second level begins at once
    [InlineData(10, true, false)]
    [InlineData(11, false, true)]
    public void Continue_leads_on_by_the_level_that_was_won(int won, bool showsPlayPopup, bool showsMenu)
    {
        ShowSuccess(won);
        Hub.OnSuccessContinueClicked();
        RunSeconds(3);

        Assert.Equal((showsPlayPopup, showsMenu, won == 1), (Hub.PlayPopup.IsShown, Hub.MainUI.IsActive, Hub.GameplayUI.IsActive));
        Assert.False(Hub.LevelSuccessUI.IsShown || Hub.IsBusy);
    }

    [Fact]
    public void A_review_request_that_throws_doesnt_keep_the_player_from_the_menu()
    {
        Engine.Device.Platform.Reviews = new BrokenReviews();
        ShowSuccess(12);
        Hub.OnSuccessContinueClicked();
        RunSeconds(3);

        Assert.True(Hub.MainUI.IsActive && !Hub.LevelSuccessUI.IsShown);
        Assert.Contains("no reviews", Assert.Single(TakeProblems()));
    }

    [Theory]
    [InlineData("", 12, 0)]
    [InlineData("5,9", 5, 0)]
    [InlineData("5, 9", 12, 1)]
    public void The_review_levels_come_from_a_valid_setting(string setting, int first, int warnings)
    {
        Config.Set(UIController.ReviewRequestLevelsKey, setting);
        _ = Hub.ReviewRequestLevels;
        Assert.Equal((first, warnings), (Hub.ReviewRequestLevels[0], TakeProblems().Length));
    }

    [Theory]
    [InlineData(1)]
    [InlineData(5)]
    [InlineData(12)]
    public void A_success_popup_that_a_reset_closes_leads_to_the_menu_only(int won)
    {
        ShowSuccess(won);
        Hub.CloseForReset();
        RunFrames(3);
        Hub.ShowLoadingForReset(null, null);
        RunSeconds(2);

        Assert.Equal((true, false), (Hub.MainUI.IsActive, Hub.GameplayUI.IsActive));
        Assert.False(Hub.IsBusy || Hub.IsAnyBlockingUIShown || MainSequenceService.Instance.IsPaused);
    }

    /// <summary>The server may set that.</summary>
    [Fact]
    public void A_popup_closes_also_where_motion_takes_no_time()
    {
        Config.Set("anim_duration_multiplier", 0f);
        ShowSuccess(5);
        Hub.LevelSuccessUI.Close();
        RunSeconds(0.5);

        Assert.False(Hub.LevelSuccessUI.IsShown || UIInputBlocker.Instance.IsBlocked);
    }

    [Fact]
    public void The_first_levels_hint_doesnt_outlive_the_level()
    {
        Hub.ShowMainMenu(false);
        Hub.GameplayUI.SetActive(true);
        TutorialController.Instance!.TryShowTutorial(1);
        Hub.CloseForReset();
        Hub.ShowLoadingForReset(null, null);
        RunSeconds(2);

        Assert.False(TutorialController.Instance.isTutorialActive);
    }

    [Fact]
    public void A_message_from_the_menu_makes_room_for_the_level()
    {
        Hub.TellUnlockLevel(38);
        Hub.ShowMainMenu(false);
        Hub.GameplayUI.SetActive(true);
        RunSeconds(1);
        float height = Height();
        Hub.TellUnlockLevel(38);
        RunSeconds(1);
        Assert.Equal(Height(), height);

        static float Height() => Hub.WarningTextPlayer!.Owner.GetBelow<Text>()!.Owner.Position.Y;
    }

    [Fact]
    public void A_visit_to_the_shop_is_counted_once_and_only_when_the_swipe_settles()
    {
        SentEvents.Take();
        Hub.ShowShopUI(true, ShopOpenSource.MainMenu, commit: false);
        Hub.ShowShopUI(false);
        Hub.ShowShopUI(true, ShopOpenSource.MainMenu, commit: false);
        Hub.CommitShopOpen(ShopOpenSource.MainMenu);
        Hub.ShowShopUI(true);

        Assert.Single(SentEvents.Take(), sent => sent.StartsWith("shop_open"));
    }

    [Fact]
    public void Without_a_life_play_offers_lives_and_starts_nothing()
    {
        Variable.Get<IntVariable>("Int_LivesCount").Value = 0;
        Hub.ShowPlayPopup(true);
        Hub.PlayPopup.Get<PlayPopup>()!.StartGame();

        Assert.True(Hub.AddLivesUI.IsShown && !LoadingScreen.IsVisible);
    }

    [Fact]
    public void Minutes_that_are_still_shown_dont_run_out_while_the_game_is_closed()
    {
        Reward[] bought = [new(GameResourceType.InfiniteLives, 30)];
        using (TimedRewards.DeferActivation())
            EconomyService.Instance.Grant(bought, EconomyTransaction.For("test", PaymentMethod.Iap));
        Hub.ShowShopResults(bought, null, null);
        QuitAndStart(TimeSpan.FromHours(1));
        Assert.True(LifeService.Instance.HasUnlimited);
    }

    static void ShowSuccess(int won)
    {
        CurrentLevel.Value = won + 1;
        MainSequenceService.Instance.ExitInitialPhase();
        Hub.ShowMainMenu(false);
        Hub.ShowWellDone(interstitialOnContinue: true);
        RunSeconds(1);
        Assert.True(Hub.LevelSuccessUI.IsShown);
    }

    sealed class BrokenReviews : Engine.Device.IReviews
    {
        public void Request(Action<bool> onEnded) => throw new InvalidOperationException("no reviews");
    }
}
