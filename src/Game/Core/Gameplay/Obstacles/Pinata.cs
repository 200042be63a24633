using System.Numerics;

namespace Core.Gameplay;

public class Pinata : Obstacle
{
    public override ObstacleType Type => ObstacleType.Pinata;

    /// <summary>A rocket came as far as the pinata.</summary>
    public void PierceStrike(Ball round, Vector3 point, Vector3 direction, float speed, float roundMass) { }
}
