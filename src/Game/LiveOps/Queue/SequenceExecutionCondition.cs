namespace Core.LiveOps;

/// <summary>The conditions that hold a queued flow back. The numbers are used in the flows' files.</summary>
[Flags]
public enum SequenceExecutionCondition
{
    Allowed = 0,

    /// <summary>A caller holds <see cref="MainSequenceService.BlockExecution"/>.</summary>
    Blocked = 1,

    LevelSceneActive = 2,
    MainSceneDisabled = 4,
    LeaderboardOpen = 16,

    /// <summary>A blocking popup or screen is shown.</summary>
    StackNotEmpty = 64,

    RewardAnimationPlaying = 1024,
    TutorialPlaying = 2048,

    /// <summary>Holds every flow back, whether it names this or not.</summary>
    GameplayCameraActive = 4096,

    /// <summary>The player sees the menu and nothing else.</summary>
    QuietMenu = Blocked | LevelSceneActive | MainSceneDisabled | LeaderboardOpen | StackNotEmpty | RewardAnimationPlaying
        | TutorialPlaying,
}
