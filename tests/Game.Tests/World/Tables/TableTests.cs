using System.Numerics;
using System.Text.Json.Nodes;
using Core.Gameplay;
using Engine.Content;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Game.Tests.World.Tables;

public sealed class TableTests : GameTest
{
    [Theory]
    [InlineData("Table_Rect", 11, 4)]
    [InlineData("Table_Rect", 3, 2.4f)]
    [InlineData("Table_Round", 7, 3)]
    public void Top_legs_and_collider_take_the_size_of_the_level(string name, float width, float depth)
    {
        var table = Place(name, width, depth);
        var top = table.SurfaceRenderer!.Bounds;
        Assert.Equal((width, depth), (top.Size.X, top.Size.Z), Near);
        Assert.True(Physics.Raycast(new Vector3(width / 2 - 0.2f, 9, 0), -Vector3.UnitY, out var hit));
        Assert.Equal(5, hit.Point.Y, 0.001f);
        Assert.False(Physics.Raycast(new Vector3(width / 2 + 0.05f, 9, 0), -Vector3.UnitY));
        foreach (var part in table.PoleRoot!.GetAllBelow<MeshRenderer>()) Assert.True(part.Bounds.Size.X < width);
    }

    [Fact]
    public void A_turning_table_has_nothing_on_the_ground_beside_its_axis()
    {
        var table = Place("Table_Turning", 11, 2);
        foreach (var part in table.PoleRoot!.GetAllBelow<MeshRenderer>())
            Assert.True(part.Bounds.Max.X < 1 && part.Bounds.Min.X > -1, $"{part.Owner.Name} reaches {part.Bounds}");
    }

    [Fact]
    public void The_rim_keeps_its_shape_and_the_middle_stretches()
    {
        var table = Place("Table_Rect", 12, 3.2f);
        Assert.Equal(5.8f, table.FootprintPoint(new Vector3(3.8f, 5, 0)).X, 0.001f);
        Assert.Equal(-5, table.FootprintPoint(new Vector3(-3, 5, 0)).X, 0.001f);
        Assert.Equal(4.6f / 2.6f, table.FootprintPoint(new Vector3(1, 5, 0)).X, 0.001f);
    }

    [Theory]
    [InlineData(0, 8, 0, -1, true)]       // down through the top
    [InlineData(0, 6, 1, 0, false)]       // level, above it
    [InlineData(-9, 4, 1, 0, true)]       // level, below it
    [InlineData(-9, 6, 1, -0.5f, true)]   // in under it from the side
    [InlineData(-9, 6, 1, 0.5f, false)]   // away over it
    [InlineData(4.3f, 4, 1, 0, true)]     // beside it, but within the margin
    [InlineData(5, 4, 1, 0, false)]
    public void A_line_of_sight_below_the_top_is_noticed(float x, float y, float wayX, float wayY, bool passes)
    {
        var table = Place("Table_Rect", 8, 3.2f);
        Assert.Equal(
            passes, table.PassesUnderTop(new Ray(new Vector3(x, y, 0), Vector3.Normalize(new Vector3(wayX, wayY, 0))), 0.5f));
    }

    [Fact]
    public void The_pole_reaches_down_as_far_as_it_is_asked_to_and_keeps_its_top()
    {
        var table = Place("Table_Round", 5, 5);
        var pole = table.PoleRoot!.GetBelow<MeshRenderer>()!;
        float top = pole.Bounds.Max.Y;
        table.EnsurePoleReaches(-20);
        Assert.Equal((-20, top), (pole.Bounds.Min.Y, pole.Bounds.Max.Y), Near);
        table.EnsurePoleReaches(-3);
        Assert.Equal(-20, pole.Bounds.Min.Y, 0.01f);
    }

    [Fact]
    public void Round_corners_and_cut_edges_make_one_solid_piece()
    {
        var corners = TableColliderBuilder.Build(Vector3.Zero, new Vector3(4, 1, 2), cornerRadius: 0.5f, segments: 2, bevel: 0.2f);
        var bounds = Bounds.Empty;
        foreach (var corner in corners) bounds = bounds.Union(corner);
        Assert.Equal(new Vector3(4, 1, 2), bounds.Size);
        Assert.DoesNotContain(corners, static c => MathF.Abs(c.X) + MathF.Abs(c.Z) > 3 - 0.5f * (2 - MathF.Sqrt(2)) + 0.001f);
        Assert.All(corners, static c => Assert.True(c.Y < 0.5f || MathF.Abs(c.X) <= 1.801f && MathF.Abs(c.Z) <= 0.801f));
    }

    static Table Place(string name, float width, float depth)
    {
        var template = Assets.Load<SceneObject>("entities/" + name);
        var table = template.Clone(new Vector3(0, 5, 0), Quaternion.Identity).Get<Table>()!;
        table.ReadCustomData(new JsonObject { ["w"] = width, ["d"] = depth });
        return table;
    }

    static bool Near((float, float) a, (float, float) b) =>
        MathF.Abs(a.Item1 - b.Item1) < 0.01f && MathF.Abs(a.Item2 - b.Item2) < 0.01f;
}
