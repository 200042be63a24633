using System.Numerics;

namespace Engine.Physics;

/// <summary>A surface of triangles for scenery of any shape. It stops what comes from the front of its triangles.</summary>
public sealed class MeshCollider : Collider
{
    public ReadOnlySpan<Vector3> Vertices => throw new NotImplementedException();

    public ReadOnlySpan<int> Indices => throw new NotImplementedException();

    /// <summary>Three indices make a triangle, clockwise as seen from the front.</summary>
    public void SetMesh(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> indices) => throw new NotImplementedException();
}
