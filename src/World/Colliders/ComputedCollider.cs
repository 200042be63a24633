using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>
/// Computes the vertices of a toy's collider from a few numbers. A toy is one solid piece, whatever its shape: that makes towers
/// rest, and it is cheap.
/// </summary>
public abstract class ComputedCollider : Component, IColliderWarmUp, IInertiaTensorSource
{
    [Authored] public PhysicsMaterial? PhysicsMaterial { get; set; }

    /// <summary>Regenerated for each clone, since the current level decides the number of faces.</summary>
    public override void OnCreate() => Regenerate();

    public void WarmUp() => Regenerate();

    public void Regenerate()
    {
        var collider = Owner.GetOrAdd<ConvexCollider>();
        collider.Points = ComputeCorners();
        if (PhysicsMaterial != null) collider.Material = PhysicsMaterial;
    }

    public abstract Vector3 SolidInertiaTensor(float mass);

    protected abstract Vector3[] ComputeCorners();
}
