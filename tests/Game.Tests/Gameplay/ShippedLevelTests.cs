using System.Numerics;
using Core.Gameplay;
using Desktop.Start;
using Driver;
using Engine.Assets;
using Engine.Maths;
using Engine.Physics;

namespace Game.Tests.Gameplay;

/// <summary>All levels that come with the game, and those that show one kind of thing each.</summary>
public sealed class ShippedLevelTests : AttemptTest
{
    const float AllowedDrift = 0.05f;

    /// <summary>A person may need a second one, too.</summary>
    const int Tries = 3;

    static string[] Samples => [.. Directory.GetDirectories(Path.Combine(Folders.FindSamples()!, "levels")).Select(static folder => Path.GetFileName(folder)).Order()];

    [Fact]
    public void Every_level_stands_still_until_the_first_shot()
    {
        var restless = new List<string>();
        Open("beach", 1);
        foreach (string collection in (string[])[.. LevelCollectionService.IncludedCollections, .. Samples])
        {
            for (int level = 1; level <= LevelSource.CountLevels(collection); level++)
            {
                Open(collection, level);
                var toys = Obstacle.Alive.ToArray();
                Platform?[] carriers = [.. toys.Select(CarrierOf)];
                Vector3[] places = [.. toys.Select(static toy => toy.Owner.Position)], placesOnCarrier = [.. toys.Zip(carriers, PlaceOn)];
                RunSeconds(2);
                for (int i = 0; i < toys.Length; i++)
                {
                    if (toys[i] != null && !toys[i].Completed && (Vector3.Distance(toys[i].Owner.Position, places[i]) <= AllowedDrift
                        || Vector3.Distance(PlaceOn(toys[i], carriers[i]), placesOnCarrier[i]) <= AllowedDrift)) continue;
                    restless.Add($"{collection}/{level}: toy {i}");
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
        foreach (string collection in (string[])["beach", .. Samples])
        {
            for (int level = 1; level <= Math.Min(LevelSource.CountLevels(collection), 10); level++)
            {
                int left, tries = 0;
                do left = Play(collection, level);
                while (left > 0 && ++tries < Tries);
                if (left > 0) lost.Add($"{collection}/{level}: {left} toys left");
            }
        }

        TakeProblems();
        Assert.Empty(lost);
    }

    /// <summary>The table under a toy.</summary>
    static Platform? CarrierOf(Obstacle toy) =>
        Physics.Raycast(toy.Owner.Position, -Vector3.UnitY, out var hit, layers: Layers.Mask("LevelPlatform")) ? hit.Collider.Owner.GetAbove<Platform>() : null;

    /// <summary>As the table sees it, wherever that has gone.</summary>
    static Vector3 PlaceOn(Obstacle toy, Platform? carrier) => carrier == null
        ? toy.Owner.Position
        : Vector3.Transform(toy.Owner.Position - carrier.FramePosition, Quaternion.Inverse(carrier.FrameRotation));

    /// <returns>How many toys are left.</returns>
    static int Play(string collection, int level)
    {
        Open(collection, level);
        var player = new LevelPlayer();
        for (int i = 0; i < 60 * 120 && !LevelPlayer.IsOver; i++)
        {
            player.Play();
            RunFrames(1);
        }

        return Controller.LevelObstaclesLeft;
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
