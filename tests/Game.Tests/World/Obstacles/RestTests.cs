using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Loop;

namespace Game.Tests.World.Obstacles;

public sealed class RestTests : AttemptTest
{
    /// <summary>Less than a pixel on the largest screens.</summary>
    const float Unseen = 0.01f;

    [Fact]
    public void Stacks_of_all_kinds_stand_still_from_the_start()
    {
        ContentFiles.AddFolder(Path.Combine(App.ContentFolder, "../tests/Scenes"));
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
        LevelCollectionService.Collection = "test_toys";
        for (int level = 1; level <= 6; level++)
        {
            Controller.LoadLevelAsync(level).Forget();
            RunFrames(4);
            var toys = Toys;
            Assert.NotEmpty(toys);
            var places = Array.ConvertAll(toys, static toy => toy.Owner.Position);
            RunSeconds(4);
            for (int i = 0; i < toys.Length; i++)
            {
                float way = Vector3.Distance(places[i], toys[i].Owner.Position);
                Assert.True(way < Unseen, $"level {level}: {toys[i]} moved by {way}");
            }
        }
    }
}
