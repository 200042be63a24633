using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Builds the level grid that shows the water. Its rows grow with the distance.</summary>
static class WaterMesh
{
    /// <param name="size">Across, centred on x = 0, and in depth from nearZ on.</param>
    /// <param name="resolution">Columns, and rows of the near band.</param>
    /// <param name="detailDepth">Depth of the evenly divided near band; 0 for the whole depth.</param>
    /// <param name="farRowGrowth">How much deeper each row behind it is than the last.</param>
    public static Mesh Build(Vector2 size, float nearZ, Vector2 resolution, float detailDepth, float farRowGrowth)
    {
        var depths = RowDepths(size.Y, (int)resolution.Y, detailDepth, farRowGrowth);
        int columns = Math.Max(1, (int)resolution.X);
        var builder = new MeshBuilder();
        foreach (float depth in depths)
        {
            for (int i = 0; i <= columns; i++)
            {
                var uv = new Vector2((float)i / columns, depth / size.Y);
                builder.Add(new Vector3((uv.X - 0.5f) * size.X, 0, nearZ + depth), Vector3.UnitY, uv);
            }
        }

        builder.Grid(0, columns + 1, depths.Count);
        var mesh = builder.Build("WaterSurface");
        mesh.Bounds = new Bounds(mesh.Bounds.Min - Vector3.UnitY, mesh.Bounds.Max + Vector3.UnitY); // room for the waves
        return mesh;
    }

    static List<float> RowDepths(float size, int resolution, float detailDepth, float farRowGrowth)
    {
        int rows = Math.Max(1, resolution);
        float band = detailDepth > 0 && detailDepth < size ? detailDepth : size;
        var depths = Enumerable.Range(0, rows + 1).Select(row => row * band / rows).ToList();
        float step = band / rows, growth = MathF.Max(1, farRowGrowth);
        for (float depth = band; size - depth > 0.001f; depths.Add(depth))
        {
            step *= growth;
            bool leavesSliver = size - (depth + step) < growth * step / 2;
            depth = leavesSliver ? size : depth + step;
        }

        return depths;
    }
}
