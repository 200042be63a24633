using System.Text.Json;
using Core.Boosters;
using Core.Economy;

namespace Core.Gameplay;

/// <summary>An attempt begins.</summary>
public sealed class LevelStartAnalyticsEvent : AnalyticsEvent
{
    /// <param name="attempt">Its number is left out if null.</param>
    /// <param name="unlimitedBoosterItemsJson">See <see cref="UnlimitedBoosterItemsJson"/>.</param>
    public LevelStartAnalyticsEvent(in LevelAttemptRef attempt, int? attemptNumber, int movesGiven, in LevelOrigin origin,
        int winStreak, int winStreakRaw, int currentStage, int obstacleCount, string? unlimitedBoosterItemsJson)
    {
        AddParameter(new("game_guid", attempt.GameGuid));
        AddParameter(new("level", attempt.Level));
        AddParameter(new("difficulty", attempt.Difficulty));
        AddParameter(new("moves_given", movesGiven));
        origin.WriteSource(this, attempt.ContentHash);
        AddParameter(new("win_streak", winStreak));
        AddParameter(new("win_streak_raw", winStreakRaw));
        origin.WriteLoop(this);
        AddParameter(new("current_stage", currentStage));
        AddParameter(new("stage_count", attempt.StageCount));
        if (attemptNumber is { } number)
        {
            AddParameter(new("attempt_number", number));
            AddParameter(new("obstacle_count", obstacleCount));
        }

        AddParameter(new("unlimited_booster_items_json", unlimitedBoosterItemsJson ?? "[]"));
    }

    public override string event_name => "level_start";

    /// <summary>[{"item":"barrage","remaining_sec":90}], one for each booster that is free for a time.</summary>
    public static string UnlimitedBoosterItemsJson(IReadOnlyList<Booster>? boosters) =>
        JsonSerializer.Serialize((boosters ?? []).Select(static booster => new UnlimitedBoosterItemDto(
            ResourceNames.Of(booster.ResourceType),
            PreLevelUnlimitedApplier.RemainingMsForBooster(booster.ResourceType) / 1000)));

    /// <summary>The member names are the JSON keys.</summary>
    public sealed record UnlimitedBoosterItemDto(string item, long remaining_sec);
}
