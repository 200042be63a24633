using Core.UI;
using DorvoBrumo.Backend;
using Engine.UI;
using Foundation.UIComponents;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace Game.Tests.UI;

public sealed class LeaderboardListTests : HubTest
{
    public LeaderboardListTests()
    {
        var world = new LeaderboardPlayer { Entries = [new() { PlayerId = "a", Score = 9 }, new() { PlayerId = "b", Score = 8 }] };
        var stored = new LeaderboardCache(Assert.Fail)
            .TakeAsync(new LeaderboardCollection(world, null, null, null), LeaderboardCache.EstimatedServerUtcNow);
        Patience.Until(() => stored.IsCompleted, static () => RunFrames(1, 0));
        KillAndStart();
        OpenMenu();
    }

    [Fact]
    public void Rows_shrink_with_a_narrow_list_and_dont_grow_with_a_wide_one()
    {
        MainMenuPager.Active!.GoTo(MenuPage.Leaderboard, animate: false);
        RunFrames(2);
        var list = Hub.LeaderboardUI.Existing!.GetBelow<LazyScrollRect>()!;
        var body = list.Owner.Parent!.Get<Rect>()!;

        Assert.Equal((1, 148), (RowScale(), list.GetItemHeight(0)));
        body.Width = 540;
        RunFrames(2);
        Assert.Equal((0.5f, 64), (RowScale(), list.GetItemHeight(0))); // with the gap of 20: half of 168
        body.Width = 2000;
        RunFrames(2);
        Assert.Equal((1, 148), (RowScale(), list.GetItemHeight(0)));

        float RowScale() => list.Owner.GetBelow<LeaderboardUserEntry>()!.Owner.LocalScale.X;
    }
}
