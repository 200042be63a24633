/*
 * Checks that a shadow colour set by one owner holds until that owner clears it, after which the
 * ground's own colour returns.
 */
using Core.Gameplay;

namespace Toolbox.Tests.Gameplay;

public sealed class GroundShadowTests : GameTest
{
    [Fact]
    public void The_last_one_to_ask_chooses_the_colour_of_shadows()
    {
        new SceneObject("Background").Add<GameplayBackgroundController>().Apply(LevelDifficulty.Normal, -1);
        var ground = Ground.Current!;
        var own = ground.ShadowColor;
        var (first, second) = (new SceneObject("First").Add<GroundShadowColor>(), new SceneObject("Second"));
        ground.SetShadowColor(second, Engine.Maths.Color.White);
        // Disabling the earlier component must not disturb the colour that was set after it.
        first.Enabled = false;
        Assert.Equal(Engine.Maths.Color.White, ground.ShadowColor);
        ground.ClearShadowColor(second);
        Assert.Equal(own, ground.ShadowColor);
    }
}
