using Engine.Physics;

namespace Core.Gameplay;

/// <summary>What a designer tunes for all levels.</summary>
public sealed partial class LevelController
{
    [Authored] IntVariable? m_currentLevelVariable;
    [Authored] IntVariable? m_goldVariable;
    [Authored] IntVariable? m_winStreakVariable;
    [Authored] IntVariable? m_remainingMovesVariable;
    [Authored] LevelRewardConfig? m_rewardConfig;
    [Authored] PhysicsMaterial? m_tableMaterial;
    [Authored] PhysicsMaterial? m_lighterTableMaterial;

    /// <summary>The node below which levels are built.</summary>
    [Authored] public SceneObject LevelSpawnPos { get; set; } = null!;

    /// <summary>Fallback levels, played in turn when no level document can be built.</summary>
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

    /// <summary>A toy that moves slower, in units a second, is at rest.</summary>
    [Authored] public float SettleLinearThreshold { get; set; } = 0.1f;

    /// <summary>A toy that turns slower, in radians a second, is at rest.</summary>
    [Authored] public float SettleAngularThreshold { get; set; } = 0.2f;

    /// <summary>Seconds after the last move before the first check for rest.</summary>
    [Authored] public float MinSettleDelay { get; set; } = 0.5f;

    /// <summary>Seconds for which the world must stay at rest.</summary>
    [Authored] public float SettleHoldTime { get; set; } = 0.5f;

    /// <summary>Timeout of the wait for rest, in seconds.</summary>
    [Authored] public float MaxSettleTime { get; set; } = 2;

    /// <summary>Seconds from the win to its screen.</summary>
    [Authored] public float SuccessUiDelay { get; set; } = 0.75f;

    /// <summary>Impacts at this speed or more get full sound and vibration.</summary>
    [Authored] public float FeedbackMaxSpeed { get; set; } = 20;

    /// <summary>Slower impacts get no sound or vibration.</summary>
    [Authored] public float FeedbackMinSpeed { get; set; } = 2;

    /// <summary>Feedback strength at <see cref="FeedbackMinSpeed"/>.</summary>
    [Authored] public float FeedbackMinStrength { get; set; } = 0.2f;

    /// <summary>Up to this distance from the camera, feedback has full strength.</summary>
    [Authored] public float FeedbackMinDist { get; set; } = 50;

    /// <summary>From this distance on, feedback is at its weakest.</summary>
    [Authored] public float FeedbackMaxDist { get; set; } = 70;

    /// <summary>Upward speed that a toy keeps at most after a contact.</summary>
    [Authored] public float ObstacleMaxYSpeed { get; set; } = 5;

    [Authored] public float ObstacleImpactMaxLinearSpeed { get; set; } = 25;

    /// <summary>In radians a second.</summary>
    [Authored] public float ObstacleImpactMaxAngularSpeed { get; set; } = 10;

    /// <summary>A ball's first hit on a toy in the air clears it.</summary>
    [Authored] public bool BreakObstaclesOnMidairFirstHit { get; set; } = true;

    /// <summary>Seconds without touching anything before a toy is in the air.</summary>
    [Authored] public float MidairMinAirborneTime { get; set; } = 0.25f;
}
