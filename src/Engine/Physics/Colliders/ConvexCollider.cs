using System.Numerics;

namespace Engine.Physics;

/// <summary>The tightest skin around a cloud of points: one solid piece without dents.</summary>
public sealed class ConvexCollider : Collider
{
    public ReadOnlySpan<Vector3> Points => throw new NotImplementedException();

    public void SetPoints(ReadOnlySpan<Vector3> points) => throw new NotImplementedException();

    /// <summary>A box with its twelve edges cut off at 45 degrees.</summary>
    public void SetBeveledBox(Vector3 size, float bevel) => throw new NotImplementedException();
}
