using System.Numerics;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.UI;
using Foundation.Tweening;

namespace Game.Tests.UI;

public sealed class RewardTileTests : CanvasTest
{
    readonly UIRewardItem m_tile;

    public RewardTileTests() => m_tile = Place<UIRewardItem>("features/rewards/RewardItem");

    [Theory]
    [InlineData(GameResourceType.Coin, 250, CountLabelPlacement.ByType, "m_countText 250")]
    [InlineData(GameResourceType.Coin, 250, CountLabelPlacement.Corner, "m_cornerCountText 250")]
    [InlineData(GameResourceType.Coin, 0, CountLabelPlacement.ByType, "")]
    [InlineData(GameResourceType.BigBall, 3, CountLabelPlacement.ByType, "m_cornerCountText x3")]
    [InlineData(GameResourceType.BigBall, 3, CountLabelPlacement.Center, "m_countText x3")]
    [InlineData(GameResourceType.InfiniteLives, 90, CountLabelPlacement.ByType, "m_countText 1h 30m")]
    [InlineData(GameResourceType.BarrageUnlimited, 30, CountLabelPlacement.ByType, "m_countText 30m")]
    [InlineData(GameResourceType.NoAds, 1, CountLabelPlacement.ByType, "m_countText <size=200%>∞</size>")]
    [InlineData(GameResourceType.TimedNoAds, 90, CountLabelPlacement.ByType, "m_countText 1h 30m")]
    public void A_reward_is_counted_on_one_label_at_most(
        GameResourceType type, long amount, CountLabelPlacement placement, string shown)
    {
        m_tile.SetData(GameResourceType.Life, 1);
        m_tile.SetData(type, amount, countPlacement: placement);
        Assert.Equal(
            shown, string.Join("|", m_tile.Owner.GetAllBelow<Text>().Select(label => $"{label.Owner.Name} {label.Value}")));
    }

    [Fact]
    public void Every_resource_has_an_icon_of_its_own()
    {
        var icons = Enum.GetValues<GameResourceType>().Select(type => EconomyService.Instance.GetIcon(type)).ToList();
        Assert.DoesNotContain(null, icons);
        Assert.Distinct(icons);
    }

    [Theory]
    [InlineData(400, 120)]    // to the right it bows to the left
    [InlineData(-400, -120)]
    [InlineData(100, 50)]     // nearly straight up, the middle config has no bow
    public void A_flight_bows_away_from_its_target_and_lands_on_it(float targetX, float halfwayX)
    {
        var config = Flight(maxX: 80);
        config.MiddleConfig = Flight(maxX: 0);
        var target = Target(new Vector2(targetX, 600));
        m_tile.FlyToAsync(target, config).Forget();
        RunSeconds(0.5);
        Assert.Equal(halfwayX, m_tile.Owner.LocalPosition.X, 10f);
        RunSeconds(0.6);
        Assert.True(Vector3.Distance(target.Position, m_tile.Owner.Position) < 0.5f);
        Assert.Equal(0.4f, m_tile.Owner.LocalScale.X, 1e-3f);
    }

    [Fact]
    public void A_flight_without_a_config_lands_too()
    {
        var target = Target(new Vector2(-300, 500));
        m_tile.FlyToAsync(target, config: null, fade: true).Forget();
        RunSeconds(1);
        Assert.True(Vector3.Distance(target.Position, m_tile.Owner.Position) < 0.5f);
        Assert.Equal(0, m_tile.Get<CanvasGroup>()!.Alpha);
    }

    [Fact]
    public void A_tile_that_is_switched_off_ends_its_motion_and_gets_its_icon_back()
    {
        bool hasEnded = false;
        m_tile.PlayRewardAnimationAsync(new RewardItemAnimationConfig { IconScale = new(2) }).ContinueWith(() => hasEnded = true);
        RunSeconds(0.4);
        m_tile.Owner.SetActive(false);
        var place = m_tile.Owner.LocalPosition;
        RunFrames(5);
        Assert.True(hasEnded);
        Assert.Equal(place, m_tile.Owner.LocalPosition);
        Assert.Equal(Vector3.One, m_tile.Owner.FindBelow("m_iconImage")!.LocalScale);
    }

    static RewardFlyConfig Flight(float maxX) => new() { MaxX = maxX, Duration = 1, MoveEaseX = JTEase.Linear };

    SceneObject Target(Vector2 place)
    {
        var target = new SceneObject("Target", Root);
        target.Add<Rect>().AnchoredPosition = place;
        return target;
    }
}
