using Core.Gameplay;
using Desktop.Start;
using Driver;
using Engine.Content;
using Engine.Maths;

namespace Game.Tests.Gameplay;

/// <summary>All levels that come with the game, and those that show one kind of thing each.</summary>
public sealed class ShippedLevelTests : AttemptTest
{
    /// <summary>Long enough for an unstable toy to start tipping; tools/Levels waits longer.</summary>
    const double RestSeconds = 0.4;

    /// <summary>A good player may need more than one try, too.</summary>
    const int Tries = 3;

    LevelStand? m_stand;

    static string[] Samples =>
        [.. Directory.GetDirectories(Path.Combine(Folders.FindSamples()!, "levels"))
            .Select(static folder => Path.GetFileName(folder)).Order()];

    [Fact]
    public void Every_stage_of_every_level_stands_still_until_the_first_shot()
    {
        var stand = OpenScene();
        Assert.Empty(
            from level in Documents(["beach", "encore", .. Samples]).DistinctBy(static level => level.Data.ContentHash ?? level.Name)
            from stage in LevelStand.StagesOf(level.Data)
            from toy in stand.FindRestless(stage, RestSeconds)
            select $"{level.Name}: {toy}");
    }

    [Fact]
    public void A_player_wins_the_samples_and_the_first_levels()
    {
        OpenScene();
        var levels = Documents(["beach"]).Take(10).Concat(Documents(Samples));
        string[] lost = [.. from level in levels where !Enumerable.Range(0, Tries).Any(_ => Wins(level.Data)) select level.Name];
        TakeProblems();
        Assert.Empty(lost);
    }

    [Fact]
    public void After_the_last_level_come_the_others_again_without_those_that_teach()
    {
        OpenScene();
        LevelCollectionService.Collection = "beach";
        int last = LevelSource.CountLevels("beach"), loop = last - 20;
        Assert.Equal([last], Enumerable.Range(1, last + loop).Where(LevelProgression.IsLastNewLevel));
        foreach (var (level, again) in new[] { (21, last + 1), (last, last + loop), (30, 30 + 2 * loop) })
        {
            Assert.True(LevelProgression.Resolve(again, out LevelResolution found) && found.IsLoopCollection);
            Assert.Equal(LevelLoaderService.LoadData("beach", level)!.ContentHash,
                LevelLoaderService.LoadData(found.Collection, found.Index)!.ContentHash);
        }
    }

    /// <summary>So a level that is played again stands and falls as it did the first time.</summary>
    [Fact]
    public void Toys_that_change_places_have_one_size_and_one_weight()
    {
        OpenScene();
        var toys = Controller.EntityDatabase!.All.OfType<Obstacle>().ToList();
        foreach (var pool in ObstacleSwapper.CollectFamilies(ObstacleSwapConfig.Current))
        {
            var members = toys.Where(toy => pool.Contains(ObstacleSwapFamily.FamilyOf(toy.Owner.Name)));
            foreach (var alike in members.GroupBy(static toy => toy.Owner.Name.Split('_')[1]))
                Assert.Single(alike.DistinctBy(static toy => (toy.Size, toy.ComputeMass())));
        }
    }

    [Fact]
    public void No_toy_that_changes_places_has_the_colour_of_the_ground_behind_it()
    {
        OpenScene();
        var config = ObstacleSwapConfig.Current!;
        Assert.Empty(
            from level in Documents(["encore"]).Index()
            let hidden = config.HiddenFamilies(level.Item.Data)
            from pass in Enumerable.Range(0, 3)
            let swap = ObstacleSwapper.Create(config, Controller.EntityDatabase, level.Index + 1, pass, level.Item.Data)
            from toy in level.Item.Data.Entities!
            let id = swap.Remap(toy!.Id!)
            where hidden.Contains(ObstacleSwapFamily.FamilyOf(id))
            select $"{level.Item.Name}: {id}");
    }

    /// <summary>So a heart is of one colour again, and no duck has a tail of another.</summary>
    [Theory]
    [InlineData("Block Roof Wedge Disc", "Blue Coral Sun Mint Grape Pink Green Orange")]
    [InlineData("Can TallCan", " Blue Green Sun Grape")]
    public void All_shapes_of_a_colour_change_places_with_the_same_one(string shapes, string colours)
    {
        OpenScene();
        Assert.Empty(
            from level in Documents(["encore"]).Index()
            let swap = ObstacleSwapper.Create(
                ObstacleSwapConfig.Current, Controller.EntityDatabase, level.Index + 1, 0, level.Item.Data)
            from colour in colours.Split(' ')
            let others = shapes.Split(' ').Select(shape => ObstacleSwapFamily.FamilyOf(
                swap.Remap(shape + colour + (shape == "TallCan" ? "_2" : "_1")))[shape.Length..]).Distinct()
            where others.Count() > 1
            select $"{level.Item.Name}: {colour} becomes {string.Join(" and ", others)}");
    }

    static List<(string Name, LevelData Data)> Documents(string[] collections) =>
    [
        .. from collection in collections
           from level in Enumerable.Range(1, LevelSource.CountLevels(collection))
           select ($"{collection}/{level}", LevelLoaderService.LoadData(collection, level)!),
    ];

    bool Wins(LevelData level)
    {
        m_stand!.Open(level);
        var player = new LevelPlayer();
        for (int i = 0; i < 60 * 120 && !LevelPlayer.IsOver; i++)
        {
            player.Play();
            RunFrames(1);
        }

        return Controller.State == AttemptState.Won;
    }

    LevelStand OpenScene()
    {
        Rng.Shared = new Rng(1);
        ContentFiles.AddFolder(Folders.FindSamples()!);
        Engine.Input.PlayerInput.Connect();
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
        return m_stand = new LevelStand(static count => RunFrames(count));
    }
}
