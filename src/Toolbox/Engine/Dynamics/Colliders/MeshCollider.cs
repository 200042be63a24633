using System.Numerics;

namespace Engine.Dynamics;

/// <summary>A surface of triangles for scenery of any shape, and for bodies moved by script.</summary>
public sealed class MeshCollider : Collider
{
    /// <summary>Set a new array to change them.</summary>
    [Authored] public Vector3[] Vertices { get; set { if (Set(ref field, value)) Rebuild(); } } = [];

    /// <summary>Three make a triangle, clockwise as seen from the front. Rays pass it from behind.</summary>
    [Authored] public int[] Indices { get; set { if (Set(ref field, value)) Rebuild(); } } = [];

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        var shapes = new ColliderShape[Indices.Length / 3];
        for (int i = 0; i < shapes.Length; i++)
        {
            var a = Vertices[Indices[i * 3]] * scale;
            var b = Vertices[Indices[i * 3 + 1]] * scale;
            var c = Vertices[Indices[i * 3 + 2]] * scale;
            shapes[i] = new TriangleShape(this, a, b, c);
        }

        return shapes;
    }
}
