using Core.Economy;
using Core.LiveOps;
using Core.LiveOps.DartNight;
using Core.Shop.Data;
using Core.UI;
using Engine.Content;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class LiveOpsMenuTests : HubTest
{
    static DartNightMenuButton? Button => Hub.MainUI.GetBelow<DartNightMenuButton>(includeInactive: true);

    [Fact]
    public void A_button_comes_with_its_feature_and_leaves_no_gap_when_that_is_switched_off()
    {
        Assert.False(LiveOpsAssetService.IsReady("no_such_pack"));
        JoinDarts();
        var column = MenuIconSlider.Find(MenuIconSlider.Side.Left)!;
        int shown = column.CountVisibleIcons();
        Assert.Equal(MenuButtonFace.Active, Button!.Face);

        Config.Set("dart_night_enabled", false);
        RunFrames(2);
        Assert.Equal((MenuButtonFace.Hidden, shown - 1), (Button.Face, column.CountVisibleIcons()));
    }

    [Fact]
    public void A_quiet_button_allocates_nothing()
    {
        JoinDarts();
        var button = Button!;
        button.Refresh();
        Assert.Equal(0, Allocations.Of(() => button.Refresh()));
    }

    [Fact]
    public void A_flying_icon_holds_its_column_until_the_hit_and_keeps_no_option_for_its_next_flight()
    {
        JoinDarts();
        var (button, column) = (Button!.Get<IconAnimator>()!, MenuIconSlider.Find(MenuIconSlider.Side.Left)!);
        var icon = Assets.Load<SceneObject>("features/live-ops/CollectIcon").Clone(button.Owner).Get<EventIconCollectAnimation>()!;
        int hits = 0;
        icon.SetOnAnimationCompleted(() => hits++);
        icon.SetCustomSelfScale(3);

        foreach (float endScale in new[] { 2.1f, 0.7f })
        {
            icon.SetTarget(button, button.Icon, isLeft: false);
            icon.PlayAnimation(resetPosition: true);
            RunSeconds(0.5f);
            Assert.True(column.IsCollectLocked);
            RunSeconds(icon.GetDuration());
            Assert.Equal((false, 1), (column.IsCollectLocked, hits));
            Assert.Equal(endScale, icon.Owner.LocalScale.X, 0.01f);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_icon_in_front_flies_above_the_later_ones(bool isFront)
    {
        JoinDarts();
        var button = Button!.Get<IconAnimator>()!;
        var template = Assets.Load<SceneObject>("features/live-ops/CollectIcon");
        EventIconCollectAnimation[] icons =
            [.. Enumerable.Range(0, 2).Select(_ => template.Clone(button.Owner).Get<EventIconCollectAnimation>()!)];
        icons[0].SetCanvasSorting(isFront, "", 0);
        foreach (var icon in icons)
        {
            icon.SetTarget(button, button.Icon, isLeft: false);
            icon.PlayAnimation(resetPosition: true);
        }

        RunSeconds(0.5f);
        Assert.Equal(isFront, icons[0].Owner.SiblingIndex > icons[1].Owner.SiblingIndex);
    }

    [Fact]
    public void Batch_wins_reach_the_events_and_put_a_streak_at_stake_once_on_each_surface()
    {
        JoinDarts();
        Assert.True(LevelWinLiveOps.DebugApplyBatchWins(3, firstTry: true, out int from, out int to, out string? summary));
        Assert.Equal((55, 58, 6), (from, to, DartNightService.Instance.PlayerScore));
        Assert.DoesNotContain("SKIPPED", summary);

        var warnings = EventWarningService.Instance;
        Assert.True(warnings.TryShowNextShowableGroup(EventWarningSurface.Lose));
        Assert.True(warnings.TryShowNextShowableGroup(EventWarningSurface.Quit));
        Assert.Contains("DartNight", warnings.CurrentEvents);
        Assert.False(warnings.TryShowNextShowableGroup(EventWarningSurface.Quit));
    }

    [Fact]
    public void A_tooltip_shows_rewards_or_a_text_and_ignores_nothing_to_show()
    {
        var tooltip =
            Assets.Load<SceneObject>("features/live-ops/Tooltip").Clone(Hub.LayerRoot(ScreenLayer.Popups)).Get<Tooltip>()!;
        var anchor = Hub.PlayButton!.Get<Rect>()!;
        tooltip.Show(anchor, []);
        Assert.False(tooltip.IsShown);

        tooltip.Show(anchor, [new Reward(GameResourceType.Coin, 5), new Reward(GameResourceType.BigBall, 1)], ["50%"]);
        Assert.Equal(["5", "50%", "x1"], Texts());
        tooltip.ShowText(anchor, "Hello", extendRight: true);
        Assert.Equal(["Hello"], Texts());

        IEnumerable<string> Texts() => tooltip.Owner.GetAllBelow<Text>().Select(text => text.Value);
    }

    [Theory]
    [InlineData(600_000, "old", false)]
    [InlineData(599_999, "old", true)]
    [InlineData(599_999, "this", false)]
    [InlineData(0, "old", false)]
    public void An_offer_warns_in_its_last_ten_minutes_until_dismissed(long remainingMs, string dismissed, bool warns) =>
        Assert.Equal(warns, LiveOpsExpiryWarning.ShouldShow(hasActiveEvent: true, remainingMs, "this", dismissed));

    static void JoinDarts()
    {
        CurrentLevel.Value = 55;
        MainSequenceService.Instance.ExitInitialPhase();
        DartNightService.Instance.Join("manual");
        RunFrames(3);
    }
}
