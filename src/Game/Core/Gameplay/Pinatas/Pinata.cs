using System.Numerics;

namespace Core.Gameplay;

public partial class Pinata : Obstacle
{
    public override ObstacleType Type => ObstacleType.Pinata;

    /// <summary>A rocket flies through the pinata.</summary>
    /// <param name="round">The rocket's ball.</param>
    /// <param name="direction">Of the flight, of length 1.</param>
    /// <param name="roundMass">The mass of a normal ball.</param>
    public void PierceStrike(Ball round, Vector3 point, Vector3 direction, float speed, float roundMass) { }
}
