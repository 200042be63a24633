namespace Core.Gameplay;

/// <summary>The values of a <see cref="LevelEndAnalyticsEvent"/>.</summary>
public readonly record struct LevelEndReport
{
    public required LevelAttemptRef Attempt { get; init; }

    public required LevelOrigin Origin { get; init; }

    /// <summary>The whole attempt up to this stop.</summary>
    public required LevelPlayCounters Played { get; init; }

    public LevelEndReason Reason { get; init; }

    public int MovesGiven { get; init; }

    public int MovesRemaining { get; init; }

    public int ObstacleLeftCount { get; init; }

    /// <summary>How often the player went on with more moves.</summary>
    public int AddMovesCount { get; init; }

    public int MovesAdded { get; init; }

    /// <summary>The toys left each time the player went on.</summary>
    public IReadOnlyList<int>? PreAddMovesObstacleCounts { get; init; }

    public int WinStreak { get; init; }

    public int WinStreakRaw { get; init; }

    public int CurrentStage { get; init; }

    /// <summary>The sequence number of this stop within the attempt.</summary>
    public int EndSeq { get; init; }

    public int PlayOnCoinCount { get; init; }

    public int PlayOnRewardedCount { get; init; }

    public int PlayOnIapCount { get; init; }

    public LevelEndAttemptFields? Fields { get; init; }
}
