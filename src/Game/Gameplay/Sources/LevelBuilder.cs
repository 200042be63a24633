using System.Numerics;

namespace Core.Gameplay;

/// <summary>Builds the level for a level number, trying fallbacks until one can be built.</summary>
sealed class LevelBuilder(LevelController controller)
{
    /// <summary>Where the last level came from.</summary>
    public LevelOrigin Origin { get; private set; } = LevelOrigin.None;

    EntityDatabase? Database => controller.EntityDatabase;

    public Level? InstantiateLevel(int level)
    {
        while (Database != null)
        {
            bool isRemote = LevelSource.IsRemote;
            if (LevelProgression.Resolve(level, out LevelResolution resolution))
            {
                var built = BuildFromDocument(level, resolution, isRemote);
                if (built != null) return built;
            }
            else
                Log.Error(
                    $"[LevelController] No level resolved for {level}: no collection is set, or the collection shipped empty.");

            if (!isRemote) break;
            RemoteLevels.QuarantineAndFallback();
        }

        return BuildFromTemplate(level);
    }

    /// <summary>Null if the level can't be played. Built-in levels may have unknown toys; those of a pack may not.</summary>
    Level? BuildFromDocument(int level, in LevelResolution resolution, bool isRemote)
    {
        var (collection, index, loop, _) = resolution;
        string kind = collection == LevelCollectionService.MainCollection ? "main"
            : collection == LevelCollectionService.MasterCollection ? "master" : "other";
        Log.Message($"[LevelController] Loading level {level} from collection '{collection}' ({kind}), {LevelSource.Describe()}");
        Origin = new LevelOrigin(collection, index, isRemote ? "remote" : "builtin",
            RemoteLevels.ActivePackId(), RemoteLevels.ActivePackTimestamp(), RemoteLevels.ActivePackName(), loop, 0);
        var built = ReadAndBuild(resolution, out bool isComplete);
        if (built == null || !isRemote || (isComplete && built.HasToysInEveryStage && built.MoveCount > 0)) return built;
        built.Owner.SetActive(false);
        built.Owner.Destroy();
        return null;
    }

    /// <summary>Any exception caused by a downloaded document counts as a failed build.</summary>
    Level? ReadAndBuild(in LevelResolution resolution, out bool isComplete)
    {
        isComplete = false;
        try
        {
            var data = LevelLoaderService.LoadData(resolution.Collection, resolution.Index);
            if (data != null)
                return LevelSerializer.Build(data, controller.LevelSpawnPos, Database, out isComplete, FindSwap(resolution, data));
            Log.Error($"[LevelController] {resolution.Collection}/{resolution.Index:00000} "
                + (LevelLoaderService.Exists(resolution.Collection, resolution.Index)
                    ? "can't be read."
                    : "is missing — gap in the collection (run Validate All)."));
            return null;
        }
        catch (Exception e)
        {
            Log.Error($"[LevelController] {resolution.Collection}/{resolution.Index:00000} could not be built: {e.Message}");
            return null;
        }
    }

    /// <summary>The id mapping that gives a repeated level other toys.</summary>
    Func<string, string>? FindSwap(in LevelResolution resolution, LevelData data)
    {
        if (!resolution.IsLoopCollection) return null;
        var config = ObstacleSwapConfig.Current;
        if (ObstacleSwapper.Create(config, Database, resolution.Index, resolution.LoopIndex, data) is not { } swap) return null;
        Origin = Origin with { LoopSeed = config!.Seed };
        Log.Message($"[LevelController] Obstacle swap for {resolution.Collection}/{resolution.Index:00000} "
            + $"(loop pass {resolution.LoopIndex}, seed {config.Seed}): {swap.Describe()}");
        return swap.Remapper;
    }

    Level? BuildFromTemplate(int level)
    {
        int count = controller.LevelPrefabs.Count;
        if (count == 0)
        {
            Log.Error($"[LevelController] There is no level for {level}: an entity database with a default collection, or level "
                + "templates, are needed.");
            return null;
        }

        int index = ((level - 1) % count + count) % count;
        var template = controller.LevelPrefabs[index];
        Log.Warning($"[LevelController] -> FALLBACK to LevelPrefabs[{index}] of {count} ('{template.Name}') — collection path "
            + "did not resolve.");
        Origin = LevelOrigin.None with { Index = index + 1, Source = "prefab_fallback" };
        var place = controller.LevelSpawnPos;
        return template.Clone(place.Position, Quaternion.Identity, place).Get<Level>();
    }
}
