using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;

namespace Game.Tests.World.Arena;

public sealed class BackgroundTests : GameTest
{
    readonly GameplayBackgroundController m_controller;

    public BackgroundTests() => m_controller = new SceneObject("Background").Add<GameplayBackgroundController>();

    SceneObject Shown => Assert.Single(m_controller.Owner.Children.ToArray());

    [Theory]
    [InlineData(LevelDifficulty.Normal, -1, -1, "Meadow")]
    [InlineData(LevelDifficulty.Hard, -1, -1, "Water")]
    [InlineData(LevelDifficulty.SuperHard, -1, -1, "Desert")]
    [InlineData(LevelDifficulty.Hard, 1, -1, "Forest")]        // the level's own choice
    [InlineData(LevelDifficulty.Hard, 99, -1, "Water")]        // there is no such one
    [InlineData(LevelDifficulty.Hard, 1, 0, "Beach")]          // a developer's choice
    public void A_level_gets_the_arena_that_it_asks_for(LevelDifficulty difficulty, int index, int debugIndex, string name)
    {
        GameplayBackgroundLoaderService.DebugBackgroundIndex = debugIndex;
        m_controller.Apply(difficulty, index);
        Assert.Equal(name, Shown.Name);
    }

    /// <summary>A wide window shows both wagons beside the one in play; what rises behind the empty one would be its load.</summary>
    [Theory]
    [InlineData("Beach")]
    [InlineData("Forest")]
    [InlineData("Meadow")]
    [InlineData("Water")]
    [InlineData("Desert")]
    public void Nothing_tall_stands_before_waiting_toys_or_behind_an_empty_wagon(string arena)
    {
        const float wagonHeight = 1;
        var tall = Assets.Load<SceneObject>("arenas/" + arena).Clone().GetAllBelow<MeshRenderer>()
            .Where(static shown => shown.Bounds.Max.Y > wagonHeight).Select(static shown => shown.Owner);
        var inTheWay = tall.Where(static thing =>
            thing.Position is { X: > -9 and < -3, Z: < 0 } or { X: > 3 and < 9, Z: > 0 and < 9 });
        Assert.Empty(inTheWay.Select(static thing => thing.Name));
    }

    [Fact]
    public void The_same_arena_is_built_once_unless_it_is_wanted_anew()
    {
        m_controller.Apply(LevelDifficulty.SuperHard, -1);
        var first = Shown;
        m_controller.Apply(LevelDifficulty.SuperHard, -1);
        Assert.Same(first, Shown);
        m_controller.Reapply();
        Assert.NotSame(first, Shown);
    }

    [Fact]
    public void Loading_the_next_arenas_leaves_the_shown_one_alone()
    {
        m_controller.Apply(LevelDifficulty.SuperHard, -1);
        var shown = Shown;
        for (int level = 2; level < 6; level++)
        {
            Config.Set("Int_CurrentLevel", level, ConfigFlags.Synced);
            RunFrames(2);
        }

        Assert.False(shown.IsDestroyed);
        Assert.NotNull(shown.GetBelow<Ground>());
        Assert.Same(shown.GetBelow<Ground>(), Ground.Current);
    }
}
