namespace Core.Gameplay;

/// <summary>The parameters of a level-end event that cover the whole attempt.</summary>
public sealed class LevelEndAttemptFields
{
    public int AttemptNumber { get; init; } = -1;

    public int StagesCleared { get; init; }

    public int ObstacleCount { get; init; }

    public int StageObstacleLeftCount { get; init; }

    public int MovesUsed { get; init; }

    public int ShotsFired { get; init; }

    public long PlayTimeMs { get; init; }

    public LevelPhase Phase { get; init; }

    public StagePreviewStatus PreviewStatus { get; init; }

    public long PreviewTimeMs { get; init; }

    public long LoadLatencyMs { get; init; } = -1;

    public long FirstShotLatencyMs { get; init; } = -1;
}
