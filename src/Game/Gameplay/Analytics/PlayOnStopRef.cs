namespace Core.Gameplay;

/// <summary>Identifies the out-of-moves stop at which the player is offered to continue.</summary>
public readonly record struct PlayOnStopRef(int EndSeq, int CurrentStage, int StageObstacleLeftCount)
{
    public void Write(AnalyticsEvent evt, in LevelAttemptRef attempt, int surfaceSeq)
    {
        evt.AddParameter(new("end_seq", EndSeq));
        evt.AddParameter(new("surface_seq", surfaceSeq));
        evt.AddParameter(new("current_stage", CurrentStage));
        evt.AddParameter(new("stage_count", attempt.StageCount));
        evt.AddParameter(new("stage_obstacle_left_count", StageObstacleLeftCount));
    }
}
