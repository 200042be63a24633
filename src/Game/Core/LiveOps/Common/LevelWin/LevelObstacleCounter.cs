using Core.Gameplay;

namespace Core.LiveOps;

/// <summary>Counts the toys of a level from its document, without building it.</summary>
public static class LevelObstacleCounter
{
    /// <param name="byType">The counts are added to it; toys without a type are only in the total.</param>
    /// <returns>-1 if the level can't be counted.</returns>
    public static int Count(int level, EntityDatabase database, Dictionary<ObstacleType, int> byType, out string? error)
    {
        bool isResolved = LevelProgression.Resolve(level, out LevelResolution at);
        var data = isResolved ? LevelLoaderService.LoadData(at.Collection, at.Index) : null;
        error = data != null ? null
            : isResolved ? $"{at.Collection}/{at.Index:00000} could not be loaded"
            : $"no collection resolves level {level}";
        if (data == null) return -1;

        var swap = at.IsLoopCollection
            ? ObstacleSwapper.Create(ObstacleSwapConfig.Current, database, at.Index, at.LoopIndex)
            : null;
        int total = 0;
        foreach (var entity in data.Entities ?? [])
        {
            if (entity?.Id is not { Length: > 0 } id) continue;
            var template = LevelSerializer.Resolve(database, swap?.Remap(id) ?? id, data.Difficulty);
            if (template == null) continue;
            foreach (var obstacle in template.Owner.GetAllBelow<Obstacle>(includeInactive: true))
            {
                if (!IsOnWithin(obstacle.Owner, template.Owner)) continue;
                total++;
                if (obstacle.Type != ObstacleType.None) byType[obstacle.Type] = byType.GetValueOrDefault(obstacle.Type) + 1;
            }
        }

        return total;
    }

    static bool IsOnWithin(SceneObject part, SceneObject root) =>
        part == root || (part.ActiveSelf && IsOnWithin(part.Parent!, root));
}
