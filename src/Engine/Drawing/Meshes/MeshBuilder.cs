using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Builds a mesh from shapes, each with its own transform and colour.</summary>
public sealed class MeshBuilder
{
    readonly List<Vector3> m_positions = [];
    readonly List<Vector3> m_normals = [];
    readonly List<Vector2> m_uvs = [];
    readonly List<uint> m_colors = [];
    readonly List<Vector4> m_insets = [];
    readonly List<List<int>> m_triangles = [[]];

    /// <summary>Where the next vertices go.</summary>
    public Matrix4x4 Place { get; set; } = Matrix4x4.Identity;

    public Color Color { get; set; } = Color.White;

    /// <summary>The number of the renderer's material for the next triangles.</summary>
    public int Material { get; set; }

    /// <summary>
    /// Edges stay sharp in the mesh and are rounded when it is drawn, by the radius that the material asks for: so they keep
    /// their radius whatever the object's scale.
    /// </summary>
    internal bool RoundsLater { get; set; }

    /// <summary>Shapes use as few triangles as still look right at a small size.</summary>
    internal bool IsCoarse { get; set; }

    public int VertexCount => m_positions.Count;

    /// <summary>The number of segments for a curve, reduced for coarse meshes.</summary>
    internal int Pieces(int wanted, int least) => IsCoarse ? Math.Min(wanted, Math.Max(wanted * 3 / 8, least)) : wanted;

    /// <summary>Adds a vertex and returns its number.</summary>
    public int Add(Vector3 position, Vector3 normal, Vector2 uv = default)
    {
        m_positions.Add(Vector3.Transform(position, Place));
        var turned = Vector3.TransformNormal(normal, Place);
        m_normals.Add(turned.LengthSquared() > 0 ? Vector3.Normalize(turned) : Vector3.UnitY);
        m_uvs.Add(uv);
        m_colors.Add(Color.ToRgba32());
        return m_positions.Count - 1;
    }

    /// <summary>
    /// Adds a vertex near an edge of the given radius: where the sharp corner would be, and which way the rounding faces.
    /// </summary>
    internal int AddRounded(Vector3 corner, Vector3 inset, float radius, Vector3 normal, Vector2 uv)
    {
        int number = Add(RoundsLater ? corner : corner + inset * radius, normal, uv);
        if (RoundsLater) m_insets.Add(new Vector4(inset, 1));
        return number;
    }

    /// <summary>Adds a triangle that faces the way its normals do, whatever the order of its corners.</summary>
    public void Triangle(int a, int b, int c)
    {
        var facing = Vector3.Cross(Shaped(b) - Shaped(a), Shaped(c) - Shaped(a));
        bool isBackwards = Vector3.Dot(facing, m_normals[a] + m_normals[b] + m_normals[c]) < 0;
        while (m_triangles.Count <= Material) m_triangles.Add([]);
        var triangles = m_triangles[Material];
        triangles.Add(a);
        triangles.Add(isBackwards ? c : b);
        triangles.Add(isBackwards ? b : c);
    }

    /// <summary>Until an edge is rounded, the triangles on it have no area, and so face no way.</summary>
    Vector3 Shaped(int vertex) => RoundsLater ? m_positions[vertex] + m_insets[vertex].AsVector3() * 0.1f : m_positions[vertex];

    /// <summary>Joins vertices that were added row by row.</summary>
    public void Grid(int first, int columns, int rows)
    {
        for (int row = 0; row < rows - 1; row++)
        {
            for (int column = 0; column < columns - 1; column++)
            {
                int a = first + row * columns + column, b = a + columns;
                Triangle(a, b, a + 1);
                Triangle(a + 1, b, b + 1);
            }
        }
    }

    /// <summary>Begins another mesh.</summary>
    internal void Clear()
    {
        m_positions.Clear();
        m_normals.Clear();
        m_uvs.Clear();
        m_colors.Clear();
        m_insets.Clear();
        m_triangles.RemoveRange(1, m_triangles.Count - 1);
        m_triangles[0].Clear();
    }

    public Mesh Build(string name)
    {
        var mesh = new Mesh(name);
        mesh.Positions.Set(CollectionsMarshal.AsSpan(m_positions));
        mesh.Normals.Set(CollectionsMarshal.AsSpan(m_normals));
        mesh.Uv.Set(CollectionsMarshal.AsSpan(m_uvs));
        if (m_colors.Exists(static c => c != uint.MaxValue)) mesh.Colors.Set(CollectionsMarshal.AsSpan(m_colors));
        mesh.Insets.Set(CollectionsMarshal.AsSpan(m_insets));
        if (m_triangles.Count == 1)
        {
            mesh.SetIndices(CollectionsMarshal.AsSpan(m_triangles[0]));
            return mesh;
        }

        var indices = new List<int>();
        var parts = new List<SubMesh>();
        foreach (var triangles in m_triangles)
        {
            parts.Add(new SubMesh(indices.Count, triangles.Count));
            indices.AddRange(triangles);
        }

        mesh.SetIndices(CollectionsMarshal.AsSpan(indices));
        mesh.SetSubMeshes([.. parts]);
        return mesh;
    }
}
