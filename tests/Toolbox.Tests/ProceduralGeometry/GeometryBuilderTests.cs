/*
 * Adds shapes to a MeshBuilder and compares the size of the mesh and its first two positions with
 * the expected ones.
 */
using System.Numerics;
using Engine.Drawing;
using Foundation.ProceduralGeometry;

namespace Toolbox.Tests.ProceduralGeometry;

public class GeometryBuilderTests
{
    /// <summary>
    /// A strip has one more pair of vertices than segments: 3 strips of 32 segments take 3 * 33 * 2
    /// = 198 vertices and 576 indices.
    /// </summary>
    public static TheoryData<MeshPart, int, int, Vector3, Vector3> Shapes => new()
    {
        { new HelixBuilder(), 198, 3 * 32 * 6, new Vector3(0.5f, 0, 0), new Vector3(0.6f, 0, 0) },
        { new Helix2DBuilder(), 3 * 129 * 2, 3 * 128 * 6, Vector3.Zero, Vector3.Zero }, // it begins in a point
        { new RadialUvCircleBuilder(), 390, 1920, new Vector3(0.1f, 0, 0), new Vector3(0.18f, 0, 0) },
        { new HelixBuilder { StripCount = 0 }, 0, 0, default, default },
    };

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Shapes_have_their_vertices_where_they_belong(
        MeshPart shape, int vertices, int indices, Vector3 first, Vector3 second)
    {
        var builder = new MeshBuilder();
        shape.AddTo(builder);
        var mesh = builder.Build("Shape");
        Assert.Equal((vertices, indices), (mesh.Positions.Count, mesh.Indices.Length));
        // Without strips the mesh is empty and has no positions to look at.
        if (vertices == 0) return;
        Assert.Equal(0, Vector3.Distance(first, mesh.Positions.Items[0]), 1e-5f);
        Assert.Equal(0, Vector3.Distance(second, mesh.Positions.Items[1]), 1e-5f);
    }
}
