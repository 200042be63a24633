using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>
/// The level in play as its toys, its arena and the cannon know it, and what a designer tunes for all levels. What becomes of the
/// attempt is up to the game, whose controller derives from this.
/// </summary>
public abstract class LevelInPlay : Component
{
    [Authored] IntVariable? m_remainingMovesVariable;

    /// <summary>That of the open gameplay scene.</summary>
    public static LevelInPlay? Current { get; private set; }

    /// <summary>The node below which levels are built.</summary>
    [Authored] public SceneObject LevelSpawnPos { get; set; } = null!;

    /// <summary>Toys below this height are gone. Water and sand replace it while they are there.</summary>
    [Authored] public float KillY { get; set; }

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

    /// <summary>The level being built or played.</summary>
    public Level? CurrentLevel { get; internal set; }

    public SceneObject? CurrentStageRoot => Stages.CurrentRoot;

    public Camera? GameplayCamera => View.Camera;

    /// <summary>Never below 0.</summary>
    public int MovesRemaining
    {
        get => m_remainingMovesVariable != null ? m_remainingMovesVariable.Value : 0;
        set { if (m_remainingMovesVariable != null) m_remainingMovesVariable.Value = Math.Max(value, 0); }
    }

    public InfiniteMoves InfiniteMoves { get; } = new();

    /// <summary>The player has to read something first.</summary>
    public abstract bool IsInputLocked { get; }

    internal LevelCamera View { get; private set; } = null!;

    internal LevelStages Stages { get; private set; } = null!;

    /// <inheritdoc cref="ImpactFeedback.StrengthOf"/>
    public static float ImpactStrength(float speed, Vector3 source) =>
        Current != null ? ImpactFeedback.StrengthOf(Current, speed, source) : 0;

    public override void OnCreate()
    {
        View = Get<LevelCamera>()!;
        Stages = new LevelStages(this, View);
        Current = this;
    }

    /// <inheritdoc cref="LevelStages.IsOnOtherStage"/>
    public bool IsOnOtherStage(SceneObject obstacle, SceneObject other) => Stages.IsOnOtherStage(obstacle, other);

    /// <summary>Called once for each launched ball.</summary>
    /// <param name="freeShot">Takes no move.</param>
    public abstract void NotifyMoveUsed(bool freeShot);

    /// <summary>Called once for each toy, when it is cleared. It may be destroyed by then.</summary>
    public abstract void NotifyGroundHit(Obstacle obstacle);

    /// <summary>The player tapped where there is nothing to shoot at.</summary>
    public abstract void NotifyTapMissed();
}
