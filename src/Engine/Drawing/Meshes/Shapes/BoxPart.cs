/*
 * Builds a box from six faces, giving each vertex as a sharp corner and an inset that leads to its
 * rounded place for a radius of 1. MeshBuilder applies the inset at once or stores it for drawing.
 * Coarse meshes get one flat strip an edge, others a grid a face whose outer rows bend to meet the
 * neighbouring faces.
 */
using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A box with rounded edges. Texture coordinates span each face, upright as seen from outside.</summary>
[ContentName("Box")]
public sealed class BoxPart : MeshPart
{
    /// <summary>Vertices over each rounded corner, along one side.</summary>
    const int Steps = 3;

    /// <summary>
    /// Normal plus or minus Right and Up gives the corners of a cube from -1 to 1, which both
    /// builders scale by half the size.
    /// </summary>
    static readonly (Vector3 Normal, Vector3 Right, Vector3 Up)[] s_faces =
    [
        (-Vector3.UnitZ, Vector3.UnitX, Vector3.UnitY),
        (Vector3.UnitZ, -Vector3.UnitX, Vector3.UnitY),
        (Vector3.UnitX, Vector3.UnitZ, Vector3.UnitY),
        (-Vector3.UnitX, -Vector3.UnitZ, Vector3.UnitY),
        (Vector3.UnitY, Vector3.UnitX, Vector3.UnitZ),
        (-Vector3.UnitY, Vector3.UnitX, -Vector3.UnitZ),
    ];

    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>The radius of the edges.</summary>
    [Authored] public float Edge { get; set; } = 0.1f;

    protected override void Build(MeshBuilder mesh)
    {
        // At most half the shortest side, or the insets from opposite sides would cross: a side of
        // 0.1 limits an edge of 0.1 to 0.05.
        float radius = MathF.Min(Edge, MathF.Min(Size.X, MathF.Min(Size.Y, Size.Z)) / 2);
        if (mesh.IsCoarse) BuildBevelled(mesh, radius);
        else BuildRounded(mesh, radius);
    }

    /// <summary>One flat strip an edge, which is shaded as if it were round.</summary>
    void BuildBevelled(MeshBuilder mesh, float radius)
    {
        // Floats work as keys here because the components are exactly -1, 0 or 1.
        var numbers = new Dictionary<(Vector3 Corner, Vector3 Normal), int>();
        foreach (var (normal, right, up) in s_faces)
        {
            int first = mesh.VertexCount;
            for (int i = 0; i < 4; i++)
            {
                var uv = new Vector2(i % 2, i / 2);
                var corner = normal + right * (uv.X * 2 - 1) + up * (uv.Y * 2 - 1);
                // The inset moves the vertex within its face: for normal (0, 0, -1) and corner (1,
                // 1, -1) it is (-1, -1, 0).
                numbers[(corner, normal)] = mesh.AddRounded(corner * Size / 2, normal - corner, radius, normal, uv);
            }

            mesh.Grid(first, 2, 2);
        }

        Vector3[] axes = [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        foreach (var corner in numbers.Keys.Select(key => key.Corner).Distinct())
        {
            // Closes the gap between the three faces that meet at the corner.
            mesh.Triangle(At(corner, 0), At(corner, 1), At(corner, 2));
            for (int along = 0; along < 3; along++)
            {
                // Takes each edge once, from its negative end: 12 in all.
                if (corner[along] > 0) continue;
                var (end, one, other) = (corner + axes[along] * 2, (along + 1) % 3, (along + 2) % 3);
                mesh.Triangle(At(corner, one), At(end, one), At(corner, other));
                mesh.Triangle(At(corner, other), At(end, one), At(end, other));
            }
        }

        // Keeps one component of the corner, which is the normal of a face there: (1, -1, 1) with
        // axis 1 gives (0, -1, 0).
        int At(Vector3 corner, int axis) => numbers[(corner, corner * axes[axis])];
    }

    void BuildRounded(MeshBuilder mesh, float radius)
    {
        foreach (var (normal, right, up) in s_faces)
        {
            int first = mesh.VertexCount;
            for (int row = 0; row < Steps * 2; row++)
            {
                for (int column = 0; column < Steps * 2; column++)
                {
                    // Columns 0 to 5 lean by -45, -22.5, 0, 0, 22.5 and 45 degrees. At 45 both
                    // faces get the same direction, so their borders coincide.
                    var direction = Vector3.Normalize(normal + right * Slope(column) + up * Slope(row));
                    var corner = normal + right * Side(column) + up * Side(row);
                    var uv = new Vector2(Side(column) + 1, Side(row) + 1) / 2;
                    // Ends up at the centre of the corner's sphere plus direction times radius.
                    mesh.AddRounded(corner * Size / 2, direction - corner, radius, direction, uv);
                }
            }

            mesh.Grid(first, Steps * 2, Steps * 2);
        }

        // Steps 0 to 2 belong to one corner and 3 to 5 to the other, so the flat part lies between
        // 2 and 3.
        static float Side(int step) => step < Steps ? -1 : 1;

        // From 45 degrees at the edge of the face to straight ahead where its flat part begins.
        static float Slope(int step) =>
            MathF.Tan((step < Steps ? step - Steps + 1 : step - Steps) * (MathF.PI / 4) / (Steps - 1));
    }
}
