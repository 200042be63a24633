using System.Numerics;
using Core.Gameplay;
using Driver;

namespace Game.Tests.Gameplay;

/// <summary>All levels that come with the game, and those that show one kind of thing each.</summary>
public sealed class ShippedLevelTests : AttemptTest
{
    const float AllowedDrift = 0.05f;

    static readonly string[] s_samples = ["test_obstacles", "test_machines", "test_stages"];

    [Fact]
    public void Every_level_stands_still_until_the_first_shot()
    {
        var restless = new List<string>();
        foreach (string collection in (string[])[.. LevelCollectionService.IncludedCollections, .. s_samples])
        {
            for (int level = 1; level <= LevelSource.CountLevels(collection); level++)
            {
                Open(collection, level);
                var toys = Obstacle.Alive.ToArray();
                Vector3[] places = [.. toys.Select(static toy => toy.Owner.Position)];
                RunSeconds(2);
                bool rides = Platform.Alive.Any(static platform => platform.Animated);
                for (int i = 0; i < toys.Length; i++)
                {
                    var way = toys[i] != null && !toys[i].Completed ? toys[i].Owner.Position - places[i] : new Vector3(float.NaN);
                    if (!((rides ? MathF.Abs(way.Y) : way.Length()) <= AllowedDrift)) restless.Add($"{collection}/{level}: toy {i} moved by {way}");
                }
            }
        }

        Assert.Empty(restless);
    }

    [Theory]
    [InlineData("beach", 1)]
    [InlineData("beach", 10)]
    public void A_player_wins_with_the_given_balls(string collection, int level)
    {
        Open(collection, level);
        var player = new LevelPlayer();
        for (int i = 0; i < 60 * 90 && !LevelPlayer.IsOver; i++)
        {
            player.Play();
            RunFrames(1);
        }

        Assert.Equal(AttemptState.Won, Controller.State);
    }

    static void Open(string collection, int level)
    {
        if (LevelController.Instance == null)
        {
            Engine.Input.PlayerInput.Connect();
            Scenes.Load("Gameplay", SceneLoadMode.Alone);
            RunFrames(2);
        }

        LevelCollectionService.Collection = collection;
        Controller.LoadLevelAsync(level).Forget();
        for (int i = 0; i < 60 * 30 && Controller.State != AttemptState.Playing; i++) RunFrames(1);
        Assert.Equal(AttemptState.Playing, Controller.State);
    }
}
