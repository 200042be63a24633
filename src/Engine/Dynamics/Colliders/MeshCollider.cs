using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A surface of triangles for scenery of any shape, and for bodies moved by script.</summary>
public sealed class MeshCollider : Collider
{
    Vector3[] m_vertices = [];
    int[] m_indices = [];

    /// <summary>Set a new array to change them.</summary>
    [Authored]
    public Vector3[] Vertices { get => m_vertices; set => Set(ref m_vertices, value); }

    /// <summary>Three make a triangle, clockwise as seen from the front. Rays pass it from behind.</summary>
    [Authored]
    public int[] Indices { get => m_indices; set => Set(ref m_indices, value); }

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        var shapes = new ColliderShape[m_indices.Length / 3];
        for (int i = 0; i < shapes.Length; i++)
        {
            var a = m_vertices[m_indices[i * 3]] * scale;
            var b = m_vertices[m_indices[i * 3 + 1]] * scale;
            var c = m_vertices[m_indices[i * 3 + 2]] * scale;
            shapes[i] = new TriangleShape(this, a, b, c);
        }

        return shapes;
    }
}
