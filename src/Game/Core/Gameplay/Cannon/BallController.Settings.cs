using System.Numerics;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>What a designer sets, and what the server may tune.</summary>
public sealed partial class BallController
{
    const uint AnyRepo = ConfigFlags.Persistent | ConfigFlags.Sync;

    /// <summary>The horizontal speed of a shot, in units a second.</summary>
    [Authored] public float InitialSpeed { get; set; } = 5;

    /// <summary>The slowest and the fastest spin of a shot, in radians a second.</summary>
    [Authored] public Vector2 RandomSpinRange { get; set; } = new(10, 25);

    /// <summary>How far before a surface the aim lies.</summary>
    [Authored] public float AimContactOffset { get; set; } = 0.5f;

    /// <summary>Where balls are created.</summary>
    [Authored] public SceneObject? BallSpawnPosition { get; set; }

    /// <summary>Turns towards the aim.</summary>
    [Authored] public SceneObject? Cannon { get; set; }

    [Authored] public Engine.Animation.Animator? CannonAnimator { get; set; }

    [Authored] public SceneObject? CannonFireVfxPrefab { get; set; }

    [Authored] public SceneObject? CannonFireVfxSpawnPos { get; set; }

    /// <summary>Exaggerates the cannon's sideways turn, so that it is visible.</summary>
    [Authored] public float CannonHorizontalRotationMultiplier { get; set; } = 1.5f;

    /// <summary>How fast the cannon follows the finger; 0 for at once.</summary>
    [Authored] public float CannonAimSmoothing { get; set; } = 15;

    [Authored] public SceneObject? BallPrefab { get; set; }

    /// <summary>The radius of the collider of every ball; 0 leaves each its own.</summary>
    [Authored] float m_ballColliderRadius;

    [Authored] Feedback? m_shootFeedback;

    /// <summary>The next ball drops into the barrel.</summary>
    [Authored] Feedback? m_loadFeedback;

    /// <summary>The same, when it is the last one.</summary>
    [Authored] Feedback? m_lastBallFeedback;

    /// <summary>Scales the blast where a ball first hits a toy.</summary>
    public float FirstContactForceMultiplier { get; private set; } = 1;

    public float BallMassMultiplier { get; private set; } = 1;

    public float BallColliderRadius { get; private set; }

    void ReadTuning()
    {
        FirstContactForceMultiplier = Config.Get("first_contact_force_multiplier", 1, AnyRepo);
        BallMassMultiplier = Config.Get("ball_mass_multiplier", 1, AnyRepo);
        BallColliderRadius = Config.Get("ball_collider_radius", m_ballColliderRadius, AnyRepo);
    }
}
