namespace Core.Gameplay;

/// <summary>How all bouncers treat balls.</summary>
public sealed class BouncerSettings : DataAsset
{
    /// <summary>Bands at the top and the foot that don't bounce, in cells.</summary>
    [Authored] float m_capZoneHeight = 0.2f;

    /// <summary>The same, for bouncers of two cells and more.</summary>
    [Authored] float m_capZoneHeightTall = 0.3f;

    /// <summary>The share of a bounced ball's push that the bouncer keeps.</summary>
    [Authored] public float PushFraction { get; private set; } = 0.05f;

    /// <summary>The share of its speed that the ball keeps.</summary>
    [Authored] public float BallSpeedMultiplier { get; private set; } = 0.8f;

    /// <summary>How hard the ball hits next, as a multiple of the speed with which it came.</summary>
    [Authored] public float BallImpactSpeedMultiplier { get; private set; } = 1.5f;

    /// <summary>Slower balls don't bounce.</summary>
    [Authored] public float MinBallSpeed { get; private set; } = 8;

    /// <summary>No ball leaves faster than this many times the cannon's speed.</summary>
    [Authored] public float MaxSpeedMultiplier { get; private set; } = 1.5f;

    [Authored] public SceneObject? BounceImpactVfx { get; private set; }

    /// <summary>Trails behind a bounced ball.</summary>
    [Authored] public SceneObject? BallTrailVfx { get; private set; }

    /// <summary>In seconds.</summary>
    [Authored] public float BallTrailDuration { get; private set; } = 1;

    /// <summary>The height of each of the two bands.</summary>
    public float CapZone(float cellsTall) => cellsTall < 2 ? m_capZoneHeight : m_capZoneHeightTall;
}
