using System.Numerics;
using Core.Gameplay;
using Driver;
using Engine.Loop;
using Foundation.Promises.Extensions;

namespace Levels;

/// <summary>Builds a level, looks whether everything stands still, and plays it if asked to.</summary>
static class Trial
{
    const double LoadSeconds = 30, RestSeconds = 4, PlaySeconds = 180;
    const float AllowedDrift = 0.05f;

    static readonly string s_folder = Path.Combine(App.DataFolder, "more");

    /// <summary>False if the level isn't as it should be; what is wrong stands in the console.</summary>
    public static bool Run(string name, LevelData data, bool plays)
    {
        string collection = "test_trial", file = Path.Combine(s_folder, "levels", collection, "00001.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, LevelSerializer.Serialize(data));
        Engine.Assets.ContentFiles.AddFolder(s_folder);
        LevelLoaderService.ClearCache();
        LevelCollectionService.Collection = collection;
        var controller = LevelController.Instance!;
        controller.LoadLevelAsync(1).Forget();
        for (double left = LoadSeconds; left > 0 && controller.State != AttemptState.Playing; left -= QuietGame.FrameSeconds)
            QuietGame.RunFrames(1);
        string[] restless = FindRestless();
        string result = restless.Length > 0 ? "doesn't rest: " + string.Join(", ", restless) : "rests";
        if (plays) result += ", " + Play(controller);
        Console.WriteLine($"{name}: {result}");
        return restless.Length == 0;
    }

    static string[] FindRestless()
    {
        // What rides a moving table is at rest when it keeps its height; on a lift it only has to stay there.
        bool rides = Platform.Alive.Any(static platform => platform.Animated);
        bool climbs = Platform.Alive.Any(static platform => platform.MovesVertically);
        var toys = Obstacle.Alive.ToArray();
        Vector3[] places = [.. toys.Select(static toy => toy.Owner.Position)];
        QuietGame.RunSeconds(RestSeconds);
        return [.. toys.Where((toy, i) => toy == null || toy.Completed || Drift(toy.Owner.Position - places[i]) > AllowedDrift)
            .Select(static toy => toy != null ? toy.Owner.Name : "gone")];

        float Drift(Vector3 way) => climbs ? 0 : rides ? MathF.Abs(way.Y) : way.Length();
    }

    static string Play(LevelController controller)
    {
        var player = new LevelPlayer();
        int moves = controller.MovesRemaining;
        controller.MovesRemaining = 100;
        for (double left = PlaySeconds; left > 0 && !LevelPlayer.IsOver; left -= 1 / 60.0)
        {
            player.Play();
            QuietGame.RunFrames(1);
        }

        int used = 100 - controller.MovesRemaining;
        return controller.State == AttemptState.Won
            ? $"won with {used} of {moves} balls"
            : $"{controller.State} after {used} balls, {controller.LevelObstaclesLeft} toys left";
    }
}
