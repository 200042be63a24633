namespace Core.Gameplay;

/// <summary>A stage of a multi-stage level has become playable.</summary>
public sealed class LevelStageStartAnalyticsEvent : AnalyticsEvent
{
    public LevelStageStartAnalyticsEvent(
        in LevelAttemptRef attempt, int currentStage, int stageObstacleCount, int obstacleLeftCount,
        int movesRemaining, StagePreviewStatus? previewStatus, long? previewTimeMs)
    {
        attempt.WriteHead(this);
        AddParameter(new("current_stage", currentStage));
        AddParameter(new("stage_count", attempt.StageCount));
        AddParameter(new("stage_obstacle_count", stageObstacleCount));
        AddParameter(new("obstacle_left_count", obstacleLeftCount));
        AddParameter(new("moves_remaining", movesRemaining));
        string? preview = previewStatus is { } status ? LevelAnalyticsNames.PreviewAtStop(status) : null;
        AddParameter(EventParameter.NullableString("preview_status", preview));
        AddParameter(EventParameter.NullableInt("preview_time_ms", previewTimeMs));
    }

    public override string event_name => "level_stage_start";

    public override bool SendToThirdParty => false;
}
