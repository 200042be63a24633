using System.Numerics;

namespace Core.Gameplay;

/// <summary>Sand below the tables: what lands in it sinks in.</summary>
public sealed class SandGround : Component
{
    /// <summary>What a jar may fall beyond <see cref="JarBreakHeight"/>.</summary>
    public const float JarBreakSlack = 0.1f;

    /// <summary>The sand of the open arena; none elsewhere.</summary>
    public static SandGround? Active => null;

    /// <summary>Jars that fall no further than this below their table stay whole.</summary>
    [Authored] public float JarBreakHeight { get; set; } = 1;

    /// <summary>Count how high a jar was thrown, and not only where it stood.</summary>
    [Authored] public bool JarFallCountsFlight { get; set; }

    /// <summary>Takes a toy over that has landed. False if the sand doesn't want it.</summary>
    public bool Catch(Obstacle obstacle, Vector3 point, float impactSpeed) => false;

    /// <summary>The toy lies in the sand.</summary>
    public bool Holds(Obstacle obstacle) => false;

    /// <summary>A toy broke on the sand.</summary>
    public void OnObstacleBreak(Vector3 point, float impactSpeed) { }

    public void OnGroundExplosion(Vector3 position) { }

    /// <summary>A ball fell on the sand.</summary>
    public void OnBallHit(Vector3 point, float speed) { }
}
