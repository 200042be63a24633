using System.Numerics;
using Core.Gameplay.UI;
using Core.UI;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class FlightTests : HubTest
{
    public enum Flyer { Heart, Balls, Coins, Prize }

    [Theory]
    [InlineData(Flyer.Heart, 1)]
    [InlineData(Flyer.Balls, 130)]    // still fast in its last frame
    [InlineData(Flyer.Coins, 1)]
    [InlineData(Flyer.Prize, 1)]
    public void Icons_land_on_their_target_in_a_window_that_is_resized_meanwhile(Flyer flyer, float lastStep)
    {
        var (icon, target) = TakeOff(flyer);
        RunSeconds(0.5);
        var place = PlaceOf(target);
        Screen.Resize(1080, 2600);
        RunFrames(1);
        Assert.True(Vector2.Distance(place with { Y = place.Y + 680 }, PlaceOf(target)) < 1);

        float distance = float.MaxValue;
        for (var flying = icon(); flying != null; flying = icon())
        {
            distance = Vector2.Distance(PlaceOf(flying.Owner), PlaceOf(target));
            RunFrames(1);
        }

        Assert.InRange(distance, 0, lastStep);
    }

    static Vector2 PlaceOf(SceneObject o) => CanvasSpace.ToScreen(o, o.Position);

    /// <returns>How to find the icon while it is in the air, and where it shall land.</returns>
    static (Func<Component?> Icon, SceneObject Target) TakeOff(Flyer flyer)
    {
        var source = new SceneObject("Source", Hub.LayerRoot(ScreenLayer.Popups)).Add<Image>();
        switch (flyer)
        {
            case Flyer.Heart:
                LivesIconFlightFX.Instance!.Play(source, "+1").Forget();
                return (Badge<LivesIconFlightSettings>, Hub.MainUI.GetBelow<LivesViewButton>()!.FlyTarget!.Owner);

            case Flyer.Balls:
                Hub.GameplayUI.SetActive(true);
                var balls = Assets.Load<Sprite>("art/icons/ball-more");
                MovesIconFlightFX.Instance!.Play(source, balls, MovesIconFlightSource.AddMoves).Forget();
                return (Badge<MovesIconFlightSettings>, MoveCounterView.Instance!.Owner);

            case Flyer.Coins:
                var coins = RewardCoinCollector.Instance!;
                coins.PlayFrom(1, source.Owner);
                return (() => coins.Owner.GetBelow<CoinSheetAnimator>(), coins.CoinView!.CoinTarget.Owner);

            default:
                var tile = Assets.Load<SceneObject>("features/rewards/RewardItem").Clone(source.Owner).Get<UIRewardItem>()!;
                bool isFlying = true;
                tile.FlyToAsync(Hub.LivesTarget, new RewardFlyConfig { Duration = 0.8f }).ContinueWith(() => isFlying = false);
                return (() => isFlying ? tile : null, Hub.LivesTarget!);
        }
    }

    static Component? Badge<T>() where T : IconFlightSettings =>
        Scenes.FindComponents<T>().Select(static flyer => flyer.Badge!).FirstOrDefault(static badge => badge.Owner.IsActive);
}
