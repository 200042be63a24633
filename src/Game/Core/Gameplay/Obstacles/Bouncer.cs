using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Throws balls back.</summary>
public class Bouncer : Obstacle
{
    public override ObstacleType Type => ObstacleType.Bouncer;

    /// <param name="ball">What hit the bouncer.</param>
    /// <param name="velocity">Of the ball, before it did.</param>
    /// <param name="contact">Where it did.</param>
    /// <param name="anyFace">Throw back from top and bottom, too.</param>
    public bool TryBounceBall(Rigidbody ball, Vector3 velocity, in ContactPoint contact, bool anyFace) => false;

    /// <summary>Whether a rocket on its way meets the bouncer's side.</summary>
    public bool PiercingRoundMeetsBody(Vector3 from, Vector3 direction, float segmentLength, float roundRadius, float lookAhead) => false;
}
