using Core.Gameplay;

namespace Game.Tests.Gameplay.Sources;

public sealed class LevelProgressionTests : LevelTest
{
    [Theory]
    [InlineData("master", 3, "main", 3, 0, false)]
    [InlineData("master", 4, "master", 1, 0, true)]
    [InlineData("master", 8, "master", 1, 2, true)]
    [InlineData("master", 0, "main", 3, 0, false)]
    [InlineData("empty", 4, "main", 1, 1, false)] // a master that has no levels
    [InlineData("main", 4, "main", 1, 1, true)] // no master of its own: the main levels start again
    public void After_the_main_levels_come_those_of_the_master(
        string master, int level, string collection, int index, int loop, bool loops)
    {
        WriteLevels("main", 3);
        WriteLevels("master", 2);
        Write("levels/main.txt", " main\n");
        Write("levels/master.txt", master);
        Assert.True(LevelProgression.Resolve(level, out LevelResolution resolution));
        Assert.Equal(new LevelResolution(collection, index, loop, loops), resolution);
    }

    [Fact]
    public void A_test_collection_neither_wraps_nor_loops()
    {
        Write("levels/main.txt", "main");
        LevelCollectionService.Collection = "TESTbed";
        Assert.True(LevelProgression.Resolve(57, out LevelResolution resolution));
        Assert.Equal(new LevelResolution("TESTbed", 57, 0, false), resolution);
        Assert.False(LevelProgression.Resolve(0, out resolution));
    }

    [Theory]
    [InlineData("..")]
    [InlineData("../../secrets")]
    [InlineData("/etc")]
    public void A_collection_is_a_plain_folder_or_nothing(string name)
    {
        Write("00001.json", "{}");
        Write("levels/main.txt", name);
        Assert.False(LevelProgression.Resolve(1, out LevelResolution _));
        Assert.Null(LevelLoaderService.LoadData(name, 1));
    }
}
