using Core.Events;
using Core.Gameplay;
using Core.UI;
using DorvoBrumo.Backend;
using Engine.Input;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace Game.Tests.UI;

public sealed class PagerTests : HubTest
{
    /// <summary>The leaderboard is part of the menu, since the server has sent a board in an earlier run.</summary>
    public PagerTests()
    {
        var boards = new LeaderboardCollection(
            new LeaderboardPlayer { Entries = [new LeaderboardEntryPlayer { PlayerId = "rival", Score = 9 }] }, null, null, null);
        var stored = new LeaderboardCache(Assert.Fail).TakeAsync(boards, LeaderboardCache.EstimatedServerUtcNow);
        Patience.Until(() => stored.IsCompleted, static () => RunFrames(1, 0));
        KillAndStart();
        OpenMenu();
        PlayerInput.Connect();
    }

    static MainMenuPager Pager => MainMenuPager.Active!;

    static float HomeOffset => Hub.MainUI.GetBelow<MainMenuPage>()!.Root.AnchoredPosition.X;

    [Theory]
    [InlineData(400, 30, MenuPage.Home)]          // let go before the middle
    [InlineData(700, 30, MenuPage.Shop)]
    [InlineData(-700, 30, MenuPage.Leaderboard)]
    [InlineData(200, 0, MenuPage.Shop)]           // a flick
    [InlineData(-200, 0, MenuPage.Leaderboard)]
    public void A_swipe_ends_on_a_page_and_only_that_one_stays_open(int pixels, int restingFrames, MenuPage page)
    {
        SentEvents.Take();
        Finger.Press(540, 1100).Move(pixels, 0, 5).Rest(restingFrames).Lift();
        RunSeconds(0.5);

        Assert.Equal(page, Pager.CurrentPage);
        Assert.Equal((page == MenuPage.Shop, page == MenuPage.Leaderboard), (Hub.ShopUI.IsShown, Hub.LeaderboardUI.IsShown));
        Assert.Equal((1 - (int)page) * 1080, HomeOffset, 0.01f);
        string[] events = SentEvents.Take();
        Assert.Equal(page != MenuPage.Home, events.Any(each => each.StartsWith("screen_swiped")));
        Assert.Equal(page == MenuPage.Shop, events.Any(each => each.StartsWith("shop_open")));
    }

    [Fact]
    public void A_locked_leaderboard_gives_way_a_little_and_stays_closed()
    {
        Config.Set("leaderboard_unlock_level", 30);
        var finger = Finger.Press(1000, 1100).Move(-900, 0, 10);
        Assert.InRange(HomeOffset, -0.12f * 1080, -50);
        finger.Lift();
        Pager.GoTo(MenuPage.Leaderboard, animate: false);
        RunSeconds(0.5);
        Assert.Equal((MenuPage.Home, false, 0), (Pager.CurrentPage, Hub.LeaderboardUI.IsShown, HomeOffset));
    }

    [Fact]
    public void A_shop_that_a_popup_has_opened_covers_the_menu_and_stops_the_paging()
    {
        Pager.GoTo(MenuPage.Shop, animate: false);
        Pager.GoTo(MenuPage.Home, animate: false);
        RunFrames(1);
        Hub.ShowShopUI(true, ShopOpenSource.AddLivesPopup);
        RunFrames(1);
        Pager.GoTo(MenuPage.Leaderboard, animate: false);
        Assert.Equal((MenuPage.Home, 0), (Pager.CurrentPage, Hub.ShopUI.Get<MainMenuPage>()!.Root.AnchoredPosition.X));
        Assert.False(Pager.BeginDrag(0));

        Hub.ShowShopUI(false);
        RunFrames(1);
        Service.EventManager.SendEvent(new ShopOpenRequestEvent());
        RunSeconds(0.5);
        Assert.Equal(MenuPage.Shop, Pager.CurrentPage);
    }

    [Fact]
    public void The_pager_returns_home_when_its_page_is_closed_from_outside()
    {
        Pager.GoTo(MenuPage.Leaderboard, animate: false);
        Hub.CloseAllPopups();
        RunFrames(1);
        Assert.Equal((MenuPage.Home, 0), (Pager.CurrentPage, HomeOffset));
    }
}
