#pragma warning disable CS0169, CS0649 // Not all of the attempt is built yet.
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Engine.Physics;
using Foundation;

namespace Core.Gameplay;

/// <summary>
/// Runs one attempt at a level at a time: loads it, counts moves and toys, changes the stages, and ends it in a win, a loss,
/// a continue or a quit. There is one while the gameplay scene is open. Each concern has a file of its own.
/// </summary>
public sealed partial class LevelController : Component
{
    static LevelController() => FreshStart.Add(static () => ResetStatics());

    /// <summary>The node below which levels are built.</summary>
    [Authored] public SceneObject LevelSpawnPos { get; set; } = null!;

    /// <summary>Played in turn when no document can be.</summary>
    [Authored] public List<SceneObject> LevelPrefabs { get; set; } = [];

    [Authored] public EntityDatabase? EntityDatabase { get; set; }

    /// <summary>Load a level at once when the scene is opened without the menu.</summary>
    [Authored] public bool LoadLevelOnEnable { get; set; }

    /// <summary>The level to load then; below 1 the player's own.</summary>
    [Authored] public int TestLevel { get; set; }

    /// <summary>Lift toys out of table tops that they sank into.</summary>
    [Authored] public bool TableRescueEnabled { get; set; } = true;

    /// <summary>Toys below this height are gone. Water and sand replace it while they are there.</summary>
    [Authored] public float KillY { get; set; }

    /// <summary>Upward speed that a toy keeps at most after a contact.</summary>
    [Authored] public float ObstacleMaxYSpeed { get; set; } = 5;

    [Authored] public float ObstacleImpactMaxLinearSpeed { get; set; } = 25;

    /// <summary>In radians a second.</summary>
    [Authored] public float ObstacleImpactMaxAngularSpeed { get; set; } = 10;

    /// <summary>A ball's first hit on a toy in the air clears it.</summary>
    [Authored] public bool BreakObstaclesOnMidairFirstHit { get; set; } = true;

    /// <summary>Seconds without touching anything before a toy is in the air.</summary>
    [Authored] public float MidairMinAirborneTime { get; set; } = 0.25f;

    [Authored] IntVariable? m_currentLevelVariable;

    /// <summary>The coins, used only while there is no economy service.</summary>
    [Authored] IntVariable? m_goldVariable;

    [Authored] IntVariable? m_winStreakVariable;
    [Authored] IntVariable? m_consecutiveWinVariable;
    [Authored] IntVariable? m_remainingMovesVariable;
    [Authored] LevelRewardConfig? m_rewardConfig;

    Level? m_currentLevel;
    int m_levelNumber;

    /// <summary>The toys of the stage in play.</summary>
    List<Obstacle> m_obstacles = [];

    /// <summary>Of all stages, and those that belong to none.</summary>
    int m_totalObstacles;

    int m_completedObstacles;
    bool m_success;

    /// <summary>Lost or given up.</summary>
    bool m_fail;

    /// <summary>The moves are spent, the world stands still, and the player is offered more.</summary>
    bool m_failPending;

    Camera? m_camera;

    /// <summary>The controller of the open gameplay scene.</summary>
    public static LevelController? Instance { get; private set; }

    /// <summary>Names the attempt that is running; none between attempts. Whoever waits for something within an attempt compares it.</summary>
    public static string? SessionId { get; private set; }

    public static LastPlayedLevelState LastLevelState { get; private set; } = LastPlayedLevelState.Unknown;

    public override void OnCreate() => Instance = this;

    static void ResetStatics()
    {
        Instance = null;
        SessionId = null;
        LastLevelState = LastPlayedLevelState.Unknown;
    }
}
