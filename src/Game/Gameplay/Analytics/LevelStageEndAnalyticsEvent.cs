namespace Core.Gameplay;

/// <summary>A stage of a multi-stage level was cleared, or the level stopped in it.</summary>
public sealed class LevelStageEndAnalyticsEvent : AnalyticsEvent
{
    /// <param name="endSeq">The sequence number of the level's stop, if the level stopped here.</param>
    /// <param name="stage">What was done in this stage.</param>
    public LevelStageEndAnalyticsEvent(
        in LevelAttemptRef attempt, int currentStage, int stageEndSeq, int? endSeq, LevelEndReason endReason,
        int stageObstacleCount, int stageObstacleLeftCount, int obstacleLeftCount, int movesRemaining,
        LevelPlayCounters stage, int stagesCleared)
    {
        attempt.WriteHead(this);
        AddParameter(new("current_stage", currentStage));
        AddParameter(new("stage_count", attempt.StageCount));
        AddParameter(new("stage_end_seq", stageEndSeq));
        AddParameter(EventParameter.NullableInt("end_seq", endSeq));
        AddParameter(new("end_reason", LevelAnalyticsNames.Reason(endReason)));
        AddParameter(new("stage_obstacle_count", stageObstacleCount));
        AddParameter(new("stage_obstacle_left_count", stageObstacleLeftCount));
        AddParameter(new("obstacle_left_count", obstacleLeftCount));
        AddParameter(new("moves_remaining", movesRemaining));
        AddParameter(new("stage_moves_used", stage.MovesUsed));
        AddParameter(new("stage_shots_fired", stage.ShotsFired));
        AddParameter(new("stage_no_damage_moves", stage.NoDamageMoves));
        for (int i = 0; i < LevelPlayCounters.BoosterCount; i++)
        {
            AddParameter(new($"stage_booster_{i}_activated", stage.BoosterActivated[i]));
            AddParameter(new($"stage_booster_{i}_used", stage.BoosterUsed[i]));
            AddParameter(new($"stage_booster_{i}_used_unlimited", stage.BoosterUsedUnlimited[i]));
        }

        AddParameter(new("stage_play_time_ms", stage.PlayTimeMs));
        AddParameter(new("stages_cleared", stagesCleared));
    }

    public override string event_name => "level_stage_end";

    public override bool SendToThirdParty => false;
}
