using System.Numerics;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Maths;

namespace Game.Tests.World.Ropes;

public sealed class TubeTests : GameTest
{
    static readonly Vector3[] s_bent = [new(0, 0, 0), new(1, 1, 0), new(1, 1, 0), new(2, 1, 1), new(2, -1, 1)];

    [Theory]
    [InlineData(TubeCapMode.None, 77, 360)]
    [InlineData(TubeCapMode.Flat, 99, 420)]
    [InlineData(TubeCapMode.Round, 143, 720)]
    public void Every_triangle_of_a_tube_faces_the_way_of_its_normals(TubeCapMode caps, int vertices, int indices)
    {
        using var tube = new TubeMeshGenerator(new TubeMeshConfig { CapMode = caps });
        Assert.True(tube.Build([Vector3.Zero, new(1, 2, 3)]));
        var mesh = tube.Mesh;
        Assert.Equal((vertices, indices), (mesh.Positions.Count, mesh.Indices.Length));
        var points = mesh.Positions.Items;
        for (int i = 0; i < indices; i += 3)
        {
            var (a, b, c) = (mesh.Indices[i], mesh.Indices[i + 1], mesh.Indices[i + 2]);
            Assert.True(Vector3.Dot(Vector3.Cross(points[b] - points[a], points[c] - points[a]), mesh.Normals.Items[a]) > -1e-6f);
        }
    }

    [Fact]
    public void A_tube_passes_its_points_and_follows_its_radius_curve()
    {
        using var tube = new TubeMeshGenerator(new TubeMeshConfig { Radius = 0.1f });
        tube.SetRadiusCurve(Curve.Straight(0, 1, 1, 0.5f), 64);
        tube.Build(s_bent);
        var surface = tube.Mesh.Positions.Items.ToArray();
        Assert.All(s_bent, point => Assert.InRange(surface.Min(vertex => Vector3.Distance(vertex, point)), 0.03f, 0.101f));
        Assert.Equal(0.1f, Vector3.Distance(surface[0], s_bent[0]), 0.001f);
        Assert.Equal(0.05f, Vector3.Distance(surface[^1], s_bent[^1]), 0.001f);
    }

    [Fact]
    public void Building_a_tube_again_allocates_nothing()
    {
        using var tube = new TubeMeshGenerator(new TubeMeshConfig { CapMode = TubeCapMode.Round });
        tube.Build(s_bent);
        Assert.Equal(0, Allocations.Of(() => tube.Build(s_bent)));
    }

    [Fact]
    public void A_resting_rope_is_built_once_and_one_without_length_gets_its_links_back()
    {
        var holder = new SceneObject("Rope");
        var (rope, renderer) = (holder.Add<FakeRope>(), holder.Add<MeshRenderer>());
        holder.Add<RopeTubeView>();
        RunFrames(5);
        Assert.Equal((1, false), (rope.Reads, rope.ShowsLinks));
        Assert.NotNull(renderer.Mesh);

        (rope.End, rope.RebuildGeneration) = (Vector3.Zero, 1);
        RunFrames(1);
        Assert.True(rope.ShowsLinks);
        Assert.Null(renderer.Mesh);
    }

    [Fact]
    public void A_rope_that_is_gone_gets_thinner_before_it_vanishes()
    {
        var holder = new SceneObject("Rope");
        var (rope, renderer) = (holder.Add<FakeRope>(), holder.Add<MeshRenderer>());
        holder.Add<RopeTubeView>();
        RunFrames(2);
        float thickness = renderer.Mesh!.Bounds.Size.Y;
        rope.NodeCount = 0;
        RunFrames(8);
        Assert.InRange(renderer.Mesh!.Bounds.Size.Y, 0.2f * thickness, 0.8f * thickness);
        RunFrames(10);
        Assert.Null(renderer.Mesh);
    }

    sealed class FakeRope : Component, IRopeTubeSource
    {
        public Vector3 End { get; set; } = Vector3.UnitX;

        public int Reads { get; private set; }

        public bool ShowsLinks { get; private set; } = true;

        public int NodeCount { get; set; } = 2;

        public int RebuildGeneration { get; set; }

        public bool IsResting => true;

        public void GetRopeNodesWorld(List<Vector3> into)
        {
            Reads++;
            into.Clear();
            into.AddRange(Vector3.Zero, End);
        }

        public void SetRodRenderersVisible(bool visible) => ShowsLinks = visible;
    }
}
