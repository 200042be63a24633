using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Dynamics;
using Engine.Loop;
using Foundation.Promises.Extensions;

namespace Driver;

/// <summary>Loads any level document into the open gameplay scene, and finds the toys that don't stand still.</summary>
/// <param name="runFrames">Runs that many frames of 1/60 s.</param>
sealed class LevelStand(Action<int> runFrames)
{
    const string Collection = "test_stand";
    const int LoadFrames = 30 * 60;

    /// <summary>In cells. A tall stack settles by up to a hundredth of a cell for each of its toys.</summary>
    const float AllowedDrift = 0.14f;

    readonly string m_folder = Path.Combine(App.DataFolder, "stand");

    /// <summary>Each stage as a level of its own, since stages that wait are held still.</summary>
    public static IEnumerable<LevelData> StagesOf(LevelData level)
    {
        int count = level.Entities!.Max(static entity => Math.Max(entity!.Stage, 1));
        for (int number = 1; number <= count; number++)
        {
            var stage = LevelSerializer.Deserialize(LevelSerializer.Serialize(level))!;
            stage.Entities!.RemoveAll(entity => entity!.Stage != EntityData.FixedStage && Math.Max(entity.Stage, 1) != number);
            foreach (var entity in stage.Entities) entity!.Stage = 0;
            yield return stage;
        }
    }

    /// <summary>Returns when the first shot can be fired.</summary>
    public void Open(LevelData level)
    {
        string file = Path.Combine(m_folder, "levels", Collection, "00001.json");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, LevelSerializer.Serialize(level));
        ContentFiles.AddFolder(m_folder);
        LevelLoaderService.ClearCache();
        LevelCollectionService.Collection = Collection;
        var controller = LevelController.Instance!;
        controller.LoadLevelAsync(1).Forget();
        for (int frames = 0; controller.State != AttemptState.Playing; frames++)
        {
            if (frames == LoadFrames) throw new InvalidOperationException($"The level doesn't start: it is {controller.State}.");
            runFrames(1);
        }
    }

    /// <summary>The toys of a single stage that drift from their positions on their tables.</summary>
    public List<string> FindRestless(LevelData stage, double seconds)
    {
        Open(stage);
        var database = LevelController.Instance!.EntityDatabase!;
        var records = stage.Entities!.Where(record => database.Get(record!.Id) is Obstacle).ToList();
        var toys = LevelController.Instance.CurrentLevel!.Owner.GetAllBelow<Obstacle>();
        if (toys.Count != records.Count) return [$"{records.Count - toys.Count} toys are gone"];

        var carriers = toys.ConvertAll(CarrierOf);
        var placesOnCarrier = toys.Zip(carriers, PlaceOn).ToList();
        runFrames((int)(seconds * 60));
        return [.. Enumerable.Range(0, toys.Count).Where(i => Drift(i) > AllowedDrift)
            .Select(i => $"{records[i]!.Id} at {records[i]!.Position} by {Drift(i):0.00}")];

        // What hangs beside a moving table doesn't ride it.
        float Drift(int i) => toys[i] == null || toys[i].Completed ? float.PositiveInfinity : MathF.Min(
            Vector3.Distance(toys[i].Owner.Position, records[i]!.Position),
            carriers[i] == null ? float.PositiveInfinity : Vector3.Distance(PlaceOn(toys[i], carriers[i]), placesOnCarrier[i]));
    }

    /// <summary>The moving table that a toy rides: the nearest one, since a toy may stick out over its edge.</summary>
    static Platform? CarrierOf(Obstacle toy)
    {
        var place = toy.Owner.Position;
        var table = Physics.Raycast(place, -Vector3.UnitY, out var hit, layers: Engine.Objects.Layers.Mask("LevelPlatform"))
            ? hit.Collider.Owner.GetAbove<Platform>()
            : Platform.Alive.MinBy(platform => MathF.Abs(platform.FramePosition.X - place.X));
        return table != null && table.Animated ? table : null;
    }

    /// <summary>The position in the table's local space.</summary>
    static Vector3 PlaceOn(Obstacle toy, Platform? carrier) => carrier == null
        ? toy.Owner.Position
        : Vector3.Transform(toy.Owner.Position - carrier.FramePosition, Quaternion.Inverse(carrier.FrameRotation));
}
