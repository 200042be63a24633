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
        float radius = MathF.Min(Edge, MathF.Min(Size.X, MathF.Min(Size.Y, Size.Z)) / 2);
        foreach (var (normal, right, up) in s_faces)
        {
            int first = mesh.VertexCount;
            for (int row = 0; row < Steps * 2; row++)
            {
                for (int column = 0; column < Steps * 2; column++)
                {
                    var direction = Vector3.Normalize(normal + right * Slope(column) + up * Slope(row));
                    var corner = normal + right * Side(column) + up * Side(row);
                    var uv = new Vector2(Side(column) + 1, Side(row) + 1) / 2;
                    mesh.AddRounded(corner * Size / 2, direction - corner, radius, direction, uv);
                }
            }

            mesh.Grid(first, Steps * 2, Steps * 2);
        }

        static float Side(int step) => step < Steps ? -1 : 1;

        // From 45 degrees at the edge of the face to straight ahead where its flat part begins.
        static float Slope(int step) =>
            MathF.Tan((step < Steps ? step - Steps + 1 : step - Steps) * (MathF.PI / 4) / (Steps - 1));
    }
}
