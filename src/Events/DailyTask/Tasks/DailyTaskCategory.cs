using Core.Gameplay;

namespace Core.LiveOps.DailyTask;

/// <summary>The kind of a task. Only the special kinds look at their subtype.</summary>
public readonly record struct DailyTaskCategory(
    DailyTaskCounterKind Kind, LevelDifficulty DifficultySubtype = default, ObstacleType ObstacleSubtype = default);
