using System.Numerics;
using Engine.Content;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A horizontal plane that faces up, subdivided so that a shader can displace it.</summary>
[ContentName("Plane")]
public sealed class PlanePart : MeshPart
{
    /// <summary>Along x and z.</summary>
    [Authored] public Vector2 Size { get; set; } = Vector2.One;

    [Authored] public Vector2 Cells { get; set; } = Vector2.One;

    protected override void Build(MeshBuilder mesh)
    {
        int first = mesh.VertexCount, columns = (int)Cells.X + 1, rows = (int)Cells.Y + 1;
        for (int row = 0; row < rows; row++)
        {
            for (int column = 0; column < columns; column++)
            {
                var uv = new Vector2(column / (float)(columns - 1), row / (float)(rows - 1));
                mesh.Add(new Vector3((uv.X - 0.5f) * Size.X, 0, (uv.Y - 0.5f) * Size.Y), Vector3.UnitY, uv);
            }
        }

        mesh.Grid(first, columns, rows);
    }
}
