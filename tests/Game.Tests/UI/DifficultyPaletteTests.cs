using Core.UI;
using Engine.UI;
using Engine.UI.Layout;

namespace Game.Tests.UI;

public sealed class DifficultyPaletteTests : CanvasTest
{
    [Theory]
    [InlineData(LevelDifficulty.Normal, "header", "")]
    [InlineData(LevelDifficulty.Hard, "plate-hard", "Hard")]
    [InlineData(LevelDifficulty.SuperHard, "plate-super-hard", "SuperHard")]
    public void A_screen_takes_the_look_of_a_difficulty_whatever_it_had_before(LevelDifficulty difficulty, string plate, string tag)
    {
        var image = Place<Image>("features/hud/LevelPlate");
        var updater = Root.Add<LevelDifficultyUpdater>();
        foreach (var step in new[] { LevelDifficulty.SuperHard, LevelDifficulty.Hard, difficulty })
            updater.SetLevelDifficulty(step);
        Assert.EndsWith(plate, image.Sprite!.Name);
        Assert.Equal(tag, string.Concat(Root.GetAllBelow<HorizontalLayout>().Select(layout => layout.Owner.Name)));
    }
}
