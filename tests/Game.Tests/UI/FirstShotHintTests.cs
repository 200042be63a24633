using System.Numerics;
using Core.Gameplay;
using Core.UI;

namespace Game.Tests.UI;

public sealed class FirstShotHintTests : HubTest
{
    [Fact]
    public void The_hint_takes_every_touch_at_first_and_then_lets_those_on_the_toys_through()
    {
        CurrentLevel.Value = 1;
        Hub.StartLevel(isFromLevel: false, showLoadingScreen: false);
        var tutorial = TutorialController.Instance!;
        for (int i = 0; i < 120 && !tutorial.isTutorialActive; i++) RunFrames(1);
        RunFrames(2);
        var shade = Hub.GameplayUI.GetBelow<HoleRaycastFilter>()!;
        var camera = LevelController.Instance!.GameplayCamera!;
        var toys =
            Obstacle.Alive.Select(toy => camera.WorldToScreen(toy.Owner.Position)).Select(p => new Vector2(p.X, p.Y)).ToList();

        tutorial.HideTutorial();
        Assert.True(tutorial.isTutorialActive && toys.All(shade.TakesTouch));
        RunSeconds(0.6);
        Assert.DoesNotContain(toys, shade.TakesTouch);
        Assert.True(shade.TakesTouch(Vector2.One));
        tutorial.HideTutorial();
        Assert.False(shade.Owner.IsActive);
    }
}
