namespace Core.Gameplay;

/// <summary>An attempt has stopped: won, out of moves, or left.</summary>
public sealed class LevelEndAnalyticsEvent : AnalyticsEvent
{
    public LevelEndAnalyticsEvent(in LevelEndReport report)
    {
        var (attempt, origin, played) = (report.Attempt, report.Origin, report.Played);
        AddParameter(new("game_guid", attempt.GameGuid));
        AddParameter(new("level", attempt.Level));
        AddParameter(new("difficulty", attempt.Difficulty));
        AddParameter(new("success", report.Reason == LevelEndReason.Success));
        AddParameter(new("quit", report.Reason == LevelEndReason.Quit));
        AddParameter(new("moves_given", report.MovesGiven));
        AddParameter(new("moves_remaining", report.MovesRemaining));
        AddParameter(new("obstacle_left_count", report.ObstacleLeftCount));
        AddParameter(new("add_moves_count", report.AddMovesCount));
        AddParameter(new("moves_added", report.MovesAdded));
        AddParameter(new("no_damage_moves", played.NoDamageMoves));
        origin.WriteSource(this, attempt.ContentHash);
        AddCounts(report.PreAddMovesObstacleCounts, played);
        AddParameter(new("win_streak", report.WinStreak));
        AddParameter(new("win_streak_raw", report.WinStreakRaw));
        origin.WriteLoop(this);
        AddParameter(new("current_stage", report.CurrentStage));
        AddParameter(new("stage_count", attempt.StageCount));
        AddParameter(new("end_seq", report.EndSeq));
        AddParameter(new("end_reason", LevelAnalyticsNames.Reason(report.Reason)));
        AddParameter(new("play_on_coin_count", report.PlayOnCoinCount));
        AddParameter(new("play_on_rewarded_count", report.PlayOnRewardedCount));
        AddParameter(new("play_on_iap_count", report.PlayOnIapCount));
        if (report.Fields is { } fields) AddFields(fields);
    }

    public override string event_name => "level_end";

    void AddCounts(IReadOnlyList<int>? preAddMovesObstacleCounts, LevelPlayCounters played)
    {
        for (int i = 0; i < preAddMovesObstacleCounts?.Count; i++)
            AddParameter(new($"pre_add_moves_obstacle_hit_count_{i + 1}", preAddMovesObstacleCounts[i]));
        for (int i = 0; i < LevelPlayCounters.BoosterCount; i++)
        {
            AddParameter(new($"booster_{i}_activated", played.BoosterActivated[i]));
            AddParameter(new($"booster_{i}_used", played.BoosterUsed[i]));
        }

        for (int i = 0; i < LevelPlayCounters.BoosterCount; i++)
            AddParameter(new($"booster_{i}_used_unlimited", played.BoosterUsedUnlimited[i]));
    }

    void AddFields(LevelEndAttemptFields fields)
    {
        AddParameter(new("attempt_number", fields.AttemptNumber));
        AddParameter(new("stages_cleared", fields.StagesCleared));
        AddParameter(new("obstacle_count", fields.ObstacleCount));
        AddParameter(new("stage_obstacle_left_count", fields.StageObstacleLeftCount));
        AddParameter(new("moves_used", fields.MovesUsed));
        AddParameter(new("shots_fired", fields.ShotsFired));
        AddParameter(new("play_time_ms", fields.PlayTimeMs));
        AddParameter(new("level_phase", LevelAnalyticsNames.Phase(fields.Phase)));
        AddParameter(new("preview_status", LevelAnalyticsNames.PreviewAtStop(fields.PreviewStatus)));
        AddParameter(new("preview_time_ms", fields.PreviewTimeMs));
        AddParameter(new("load_latency_ms", fields.LoadLatencyMs));
        AddParameter(new("first_shot_latency_ms", fields.FirstShotLatencyMs));
    }
}

/// <summary>Why a level stopped.</summary>
public enum LevelEndReason
{
    Success = 0,
    OutOfMoves = 1,
    Quit = 2,
}
