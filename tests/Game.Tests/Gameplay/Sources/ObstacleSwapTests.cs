using Core.Gameplay;

namespace Game.Tests.Gameplay.Sources;

public sealed class ObstacleSwapTests
{
    [Fact]
    public void The_same_numbers_come_on_every_device() =>
        Assert.Equal(0x6A9DB1E2A8229C3Aul, new ObstacleSwapRandom(8471, 1, 0, 0).NextULong());

    [Theory]
    [InlineData(0, "Box→Wood, Can→Stone, Stone→Box, Wood→Can")]
    [InlineData(1, "Box→Wood, Can→Box, Stone→Can, Wood→Stone")]
    public void Every_kind_gives_its_place_to_another(int loop, string expected)
    {
        var map = ObstacleSwapper.BuildFamilyMap(8471, [["Box", "Can", "Stone", "Wood"]], 1, loop);
        Assert.Equal(expected, new ObstacleSwapMap(map, null, 1, loop).Describe());
    }

    /// <summary>Box stands for Wood, Wood for Can, Can for Stone and Stone for Box.</summary>
    [Theory]
    [InlineData("Box", "Can")]
    [InlineData("Box Wood", "Stone Can")] // two kinds stay two kinds
    [InlineData("Box Wood Can", "Can Can Stone")] // unless there is none left
    public void No_toy_gets_the_colour_of_the_ground_behind_it(string families, string expected)
    {
        var map = ObstacleSwapper.BuildFamilyMap(8471, [["Box", "Can", "Stone", "Wood"]], 1, 0);
        ObstacleSwapper.AvoidHidden(map, new HashSet<string> { "Wood" }, families.Split(' '));
        Assert.Equal(expected, string.Join(' ', families.Split(' ').Select(family => map[family])));
    }

    [Theory]
    [InlineData("Box_2", "Can_2")]
    [InlineData("Box_5", "Box_5")] // there is no can of that size
    [InlineData("Box", "Can")]
    [InlineData("Box_2a", "Box_2a")]
    [InlineData("Table_Rect", "Table_Rect")]
    public void A_toy_keeps_its_size(string id, string expected)
    {
        var map = new ObstacleSwapMap(new Dictionary<string, string> { ["Box"] = "Can" }, static id => id != "Can_5", 1, 0);
        Assert.Equal(expected, map.Remap(id));
    }
}
