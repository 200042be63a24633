using System.Numerics;

namespace Engine.Dynamics;

/// <summary>Where a ray or a swept sphere first meets a collider. The normal points out of the collider.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public Rigidbody? Body => Collider.Body;
}
