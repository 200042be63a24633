using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Dynamics;

namespace Game.Tests.World.Ropes;

public sealed class RopeTests : GameTest
{
    public RopeTests() => Physics.Gravity = new Vector3(0, -24, 0);

    [Fact]
    public void A_rope_with_slack_hangs_in_a_curve_of_its_own_length()
    {
        var nodes = new Vector3[11];
        for (int i = 0; i < nodes.Length; i++) nodes[i] = new Vector3(i / 10f, 0, 0);
        RopeUtility.SlackLayout(nodes, 0.15f, Vector3.Zero, Vector3.UnitX, -Vector3.UnitY, slack: true);
        Assert.Equal((Vector3.Zero, Vector3.UnitX), (nodes[0], nodes[^1]));
        for (int i = 1; i < nodes.Length; i++) Assert.Equal(0.15f, Vector3.Distance(nodes[i - 1], nodes[i]), 0.01f);
        Assert.InRange(nodes[5].Y, -0.6f, -0.4f);
    }

    [Theory]
    [InlineData(0, 2)]
    [InlineData(7, 7)]
    [InlineData(30, 24)]
    public void A_rope_has_a_sensible_number_of_links(int asked, int expected)
    {
        var rope = Hang($"""segmentCount="{asked}" """, 5);
        Assert.Equal(expected + 1, rope.NodeCount);
    }

    [Theory]
    [InlineData(5)]
    [InlineData(60)]
    [InlineData(400)]
    public void Any_load_hangs_quietly(float mass)
    {
        var rope = Hang("""segmentGravityScale="1" bendSpring="0" """, mass);
        RunFrames(240);
        var load = rope.Owner.Find("Load")!;
        Assert.Equal(0, load.Get<Rigidbody>()!.Velocity.Length(), 0.05f);
        Assert.InRange(load.Position.Y, -4.35f, -3.95f);
    }

    [Fact]
    public void What_was_laid_out_rests_until_it_is_touched()
    {
        var rope = Hang("""extraLength="1" """, 5, free: true);
        var nodes = new List<Vector3>();
        rope.GetRopeNodesWorld(nodes);
        RunFrames(60);
        var later = new List<Vector3>();
        rope.GetRopeNodesWorld(later);
        Assert.True(rope.IsResting);
        Assert.Equal(nodes, later);
    }

    [Fact]
    public void A_rope_lets_go_of_a_load_that_is_gone()
    {
        var rope = Hang("""segmentGravityScale="1" bendSpring="0" """, 20);
        rope.Owner.Find("Load")!.Destroy();
        RunFrames(240);
        var nodes = new List<Vector3>();
        rope.GetRopeNodesWorld(nodes);
        Assert.Equal(9, nodes.Count);
        Assert.Equal(-4, nodes[^1].Y, 0.2f);
    }

    /// <summary>A rope of 4 units, straight down from an anchor, with a load or a free end.</summary>
    Rope Hang(string settings, float mass, bool free = false)
    {
        string file = PathOf("more/toys/TestRope.xml");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, $"""
            <Object name="TestRope">
              <Rope enabled="false" endA="Top" endB="Load" {settings}/>
              <Object name="Top"/>
              <Object name="Load" position="0 -4 0"><SphereCollider/><Rigidbody mass="{mass}"/></Object>
            </Object>
            """);
        ContentFiles.AddFolder(PathOf("more"));
        var rope = Assets.Load<SceneObject>("toys/TestRope").Clone().Get<Rope>()!;
        var load = rope.Owner.Find("Load")!;
        if (!free) rope.SetDynamicEnd(1, load.Get<Rigidbody>(), default);
        rope.SetFreeEnd(1, free);
        load.SetActive(!free);
        rope.Enabled = true;
        return rope;
    }
}
