using System.Numerics;

namespace Core.Gameplay;

/// <summary>A cross-section of a tube.</summary>
/// <param name="Arc">The length of the tube up to here.</param>
public record struct TubeRing(Vector3 Center, Vector3 Tangent, Vector3 Normal, float Arc, float Radius)
{
    /// <summary>From the centre towards the surface, at an angle given as cosine and sine.</summary>
    public readonly Vector3 Outwards(Vector2 angle) => Normal * angle.X + Vector3.Cross(Tangent, Normal) * angle.Y;

    /// <summary>Along the circle there.</summary>
    public readonly Vector3 Around(Vector2 angle) => Outwards(new Vector2(-angle.Y, angle.X));
}
