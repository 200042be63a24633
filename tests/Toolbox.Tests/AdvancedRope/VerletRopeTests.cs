using System.Numerics;
using AdvancedRope;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;

namespace Toolbox.Tests.AdvancedRope;

public sealed class VerletRopeTests : GameTest
{
    readonly VerletRopeGenerator m_rope;

    public VerletRopeTests() => m_rope = Create(5);

    [Theory]
    [InlineData(5, 0.5f, 14)]
    [InlineData(5, 0, 2)]
    [InlineData(5, 1, 25)]
    [InlineData(0, 0.5f, 14)]     // no way to lay it out along: it takes one of its own, 5 long
    public void The_way_and_the_resolution_give_the_number_of_points(float length, float resolution, int expected)
    {
        var rope = Create(length, resolution);
        Assert.Equal(expected, rope.Nodes.Count);
        Assert.Equal(5, Vector3.Distance(rope.Nodes[0].Position, rope.Nodes[^1].Position), 0.001f);
    }

    [Fact]
    public void A_pinned_rope_hangs_at_its_length_and_is_drawn_as_a_closed_tube()
    {
        var hook = new SceneObject("Hook") { Position = new Vector3(0, 10, 0) };
        m_rope.PinNode(0, hook);
        RunFrames(600);
        Assert.Equal(new Vector3(0, 10, 0), m_rope.Nodes[0].Position);
        Assert.Equal(5, m_rope.Nodes[^1].Position.Y, 0.2f);
        var mesh = m_rope.Get<MeshRenderer>()!.Mesh!;
        Assert.Equal((14 * 9 + 2, 8 * 14 * 6), (mesh.Positions.Count, mesh.Indices.Length));
        Assert.Equal(0, Vector3.Distance(new Vector3(0.2f, 5.2f, 0.2f), mesh.Bounds.Size), 0.2f);
        m_rope.IncreaseLength();
        Assert.Equal(15 * 9 + 2, m_rope.Get<MeshRenderer>()!.Mesh!.Positions.Count);
    }

    [Fact]
    public void Joined_ropes_pull_at_each_other_until_one_is_gone()
    {
        var hook = new SceneObject("Hook") { Position = new Vector3(0, 20, 0) };
        var other = Create(5);
        m_rope.PinNode(0, hook);
        RopeController.ConnectRopeStart(other, m_rope, -1);
        RunFrames(600);
        Assert.Equal(0, Vector3.Distance(other.Nodes[0].Position, m_rope.Nodes[^1].Position), 0.05f);
        Assert.Equal(10, other.Nodes[^1].Position.Y, 0.6f);
        other.Owner.Destroy();
        RunFrames(2);
        Assert.Null(m_rope.Nodes[^1].ConnectedNode);
    }

    [Fact]
    public void The_start_flies_to_a_body_and_is_tied_there()
    {
        var body = new SceneObject("Body") { Position = new Vector3(0, 4, 0) }.Add<Rigidbody>();
        body.IsKinematic = true;
        m_rope.ConnectStartRigidbody(body, Vector3.Zero, 1);
        RunFrames(30);
        Assert.Null(m_rope.ConnectedBodyStart);
        Assert.InRange(m_rope.Nodes[0].Position.Y, 1, 3);
        RunFrames(60);
        Assert.Equal(body, m_rope.ConnectedBodyStart);
        Assert.Equal(new Vector3(0, 4, 0), m_rope.Nodes[0].Position);
    }

    [Fact]
    public void Rays_find_the_nearest_rope()
    {
        var nearer = Create(5);
        foreach (var node in nearer.Nodes) node.Place(node.Position - new Vector3(0, 0, 1));
        var ray = new Ray(new Vector3(2.5f, 0.05f, -10), Vector3.UnitZ);
        Assert.True(VerletPhysics.Raycast(ray, out var hit));
        Assert.Equal((nearer, 9), (hit.Rope, (int)MathF.Round(hit.Distance)));
        Assert.False(VerletPhysics.Raycast(ray, out _, 5));
        Assert.False(VerletPhysics.Raycast(ray with { Origin = new Vector3(2.5f, 0.2f, -10) }, out _));
    }

    [Fact]
    public void Points_that_something_holds_are_never_taken_away()
    {
        var rope = Create(0.6f, 1);
        rope.PinNode(1, rope.Owner);
        Assert.Equal(3, rope.Nodes.Count);
        rope.DecreaseLength();
        Assert.Equal(3, rope.Nodes.Count);
        rope.UnpinNode(1);
        rope.DecreaseLength();
        Assert.Equal(2, rope.Nodes.Count);
        Assert.Throws<ArgumentOutOfRangeException>(() => RopeController.DisconnectRope(rope, (RopeDisconnectType)7));
        Assert.Null(RopeController.DisconnectRope(rope, RopeDisconnectType.Destroy));
    }

    static VerletRopeGenerator Create(float length, float resolution = 0.5f)
    {
        var rope = new SceneObject("Rope").Add<VerletRopeGenerator>();
        (rope.RopeEndPoint, rope.RopeResolution) = (new Vector3(length, 0, 0), resolution);
        (rope.ConstraintIterations, rope.AirFriction) = (40, 0.02f);
        rope.Enable();
        return rope;
    }
}
