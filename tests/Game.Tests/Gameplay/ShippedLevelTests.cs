using System.Numerics;
using Core.Gameplay;
using Desktop.Start;
using Driver;
using Engine.Assets;
using Engine.Maths;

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
        Open("beach", 1);
        foreach (string collection in (string[])[.. LevelCollectionService.IncludedCollections, .. s_samples])
        {
            for (int level = 1; level <= LevelSource.CountLevels(collection); level++)
            {
                Open(collection, level);
                var toys = Obstacle.Alive.ToArray();
                Vector3[] places = [.. toys.Select(static toy => toy.Owner.Position)];
                RunSeconds(2);

                // What rides a moving table keeps its height; on a lift it only has to stay there.
                bool rides = Platform.Alive.Any(static platform => platform.Animated), climbs = Platform.Alive.Any(static platform => platform.MovesVertically);
                for (int i = 0; i < toys.Length; i++)
                {
                    var way = toys[i] != null && !toys[i].Completed ? toys[i].Owner.Position - places[i] : new Vector3(float.NaN);
                    if (!((climbs ? MathF.Abs(way.X) : rides ? MathF.Abs(way.Y) : way.Length()) <= AllowedDrift)) restless.Add($"{collection}/{level}: toy {i} moved by {way}");
                }
            }
        }

        Assert.Empty(restless);
    }

    [Fact]
    public void A_player_wins_the_samples_and_the_first_levels()
    {
        Open("beach", 1);
        var lost = new List<string>();
        foreach (string collection in (string[])["beach", .. s_samples])
        {
            for (int level = 1; level <= Math.Min(LevelSource.CountLevels(collection), 10); level++)
            {
                Open(collection, level);
                if (Play() != AttemptState.Won) lost.Add($"{collection}/{level}: {Controller.LevelObstaclesLeft} toys left");
                TakeProblems();
            }
        }

        Assert.Empty(lost);
    }

    static AttemptState Play()
    {
        var player = new LevelPlayer();
        for (int i = 0; i < 60 * 120 && !LevelPlayer.IsOver; i++)
        {
            player.Play();
            RunFrames(1);
        }

        return Controller.State;
    }

    static void Open(string collection, int level)
    {
        if (LevelController.Instance == null)
        {
            Rng.Shared = new Rng(1);
            ContentFiles.AddFolder(Folders.FindSamples()!);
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
