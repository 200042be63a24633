using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Engine.Tests.Drawing;

public class MeshTests : EngineTest
{
    public static TheoryData<string, MeshPart> Shapes() => new()
    {
        { "box", new BoxPart { Size = new Vector3(2, 1, 3), Edge = 0.2f } },
        { "cylinder", new CylinderPart { Radius = 1, Height = 2 } },
        { "ball", new CapsulePart { Radius = 1 } },
        { "jar", new LathePart
        {
            Profile = [new(0, 0, 0), new(0.5f, 0, 0.1f), new(0.5f, 1, 0.2f), new(0.3f, 1.2f, 0), new(0, 1.2f, 0)]
        } },
        { "ring", new TubePart { Path = [new(1, 0, 0), new(0, 1, 0), new(-1, 0, 0), new(0, -1, 0)], Closed = true } },
        { "rod", new TubePart { Path = [new(0, 0, 0), new(0, 1, 0), new(1, 2, 0)] } },
        { "arch", new PlatePart { Edge = 0.09f, Outline = [new(-2, 0, 0), new(-2, 3, 1.9f), new(2, 3, 1.9f), new(2, 0, 0.01f),
            new(1, 0, 0.01f), new(1, 2, 0.9f), new(-1, 2, 0.9f), new(-1, 0, 0)] } },
        { "plate", new PlatePart { Outline = [new(0, 0, 0), new(2, 0, 0.2f), new(2, 2, 0), new(1, 1, 0), new(0, 2, 0)] } },
    };

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Shapes_are_closed_and_face_outwards(string name, MeshPart part)
    {
        foreach (bool isCoarse in (bool[])[false, true])
        {
            var builder = new MeshBuilder { IsCoarse = isCoarse };
            part.AddTo(builder);
            AssertClosed(name, builder.Build(name));
        }
    }

    static void AssertClosed(string name, Mesh mesh)
    {
        var positions = mesh.Positions.Items;
        var indices = mesh.Indices;

        // A closed surface that faces outwards has a positive volume, and its faces cancel each other out.
        double volume = 0;
        var sum = Vector3.Zero;
        for (int i = 0; i < indices.Length; i += 3)
        {
            var (a, b, c) = (positions[indices[i]], positions[indices[i + 1]], positions[indices[i + 2]]);
            volume += Vector3.Dot(a, Vector3.Cross(b, c)) / 6;
            sum += Vector3.Cross(b - a, c - a);
        }

        Assert.InRange(volume, 0.03, mesh.Bounds.Size.X * mesh.Bounds.Size.Y * mesh.Bounds.Size.Z);
        Assert.True(sum.Length() < 1e-3f, $"open by {sum}");
        if (name == "arch") Assert.InRange(volume, 0.8, 1.6);
        foreach (var normal in mesh.Normals.Items) Assert.Equal(1, normal.Length(), 1e-3f);
    }

    [Fact]
    public void A_rounded_box_keeps_its_size()
    {
        var builder = new MeshBuilder();
        new BoxPart { Size = new Vector3(2, 1, 3), Edge = 0.2f, Position = new Vector3(5, 0, 0) }.AddTo(builder);
        Assert.Equal(Bounds.Around(new Vector3(5, 0, 0), new Vector3(2, 1, 3)), builder.Build("box").Bounds);
    }

    [Fact]
    public void A_copy_changes_on_its_own_and_bounds_follow_when_asked()
    {
        var mesh = new Mesh("sheet");
        mesh.Positions.Set([Vector3.Zero, Vector3.UnitY, Vector3.UnitX]);
        mesh.SetIndices([0, 1, 2]);
        var copy = mesh.Copy();
        copy.Positions.Edit(1, 1)[0] = new Vector3(0, 5, 0);
        copy.RecalculateBounds();
        copy.RecalculateNormals();
        Assert.Equal(5, copy.Bounds.Max.Y);
        Assert.Equal(1, mesh.Bounds.Max.Y);
        Assert.Equal(-Vector3.UnitZ, copy.Normals.Items[0]);
    }
}
