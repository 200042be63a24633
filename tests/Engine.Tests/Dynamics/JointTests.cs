/*
 * Checks joints from a single pendulum up to a rope of capsules with a heavy ball at its end. The
 * rope tests share one builder, which lays the chain out straight along X from a kinematic anchor
 * at the origin, so the distance of the load from the origin measures the stretch. From there a
 * test lets the chain fall, holds it by script or puts it to sleep, and looks at places after some
 * frames.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

public sealed class JointTests : PhysicsTest
{
    [Fact]
    public void A_joint_holds_its_point_and_parts_the_bodies()
    {
        var anchor = Box(default);
        anchor.IsKinematic = true;
        var body = Box(new Vector3(0.9f, 0, 0));
        var joint = body.Owner.Add<Joint>();
        (joint.ConnectedBody, joint.Anchor) = (anchor, new Vector3(-0.9f, 0, 0));
        RunSeconds(3);
        Assert.Equal(0.9f, body.Position.Length(), 0.01f);
        Assert.True(body.Position.Y < 0);

        joint.Enabled = false;
        RunSeconds(1);
        Assert.True(body.Position.Y < -5);
    }

    [Fact]
    public void A_rope_of_24_links_holds_a_heavy_load_without_stretching()
    {
        const int links = 24;
        var load = HangRope(links, loadMass: 30, out var segments);
        for (int i = 0; i < 240; i++)
        {
            RunFrames(1);
            // The straight rope measures 24 * 0.25 + 0.5 = 6.5 to the load's centre, so a stretch
            // of 0.15 is allowed. It is checked after each frame, since the pull changes during
            // the swing.
            Assert.True(load.Position.Length() < links * 0.25f + 0.5f + 0.15f, $"the rope is {load.Position.Length()} long");
        }

        // The load is cut off: the rope lives on without it.
        load.Owner.DestroyNow();
        RunSeconds(6);
        Assert.True(segments[^1].Position.Y < -2);
    }

    [Fact]
    public void A_chain_held_by_script_swings_once_it_is_let_go()
    {
        var load = HangRope(5, loadMass: 30, out var segments);
        Rigidbody[] all = [.. segments, load];
        // The load has to be held along with the links: one free body would fall and pull at its
        // joint.
        foreach (var body in all) body.IsKinematic = true;
        RunSeconds(1);
        AssertNear(new Vector3(5 * 0.25f + 0.5f, 0, 0), load.Position, 1e-4f);
        foreach (var body in all) body.IsKinematic = false;
        RunSeconds(0.5f);
        Assert.True(load.Position.Y < -0.5f);
        // The built length is 1.75, so once let go the chain may swing but neither tear nor fold
        // up.
        Assert.InRange(load.Position.Length(), 1.6f, 1.9f);
    }

    [Fact]
    public void A_rope_put_to_sleep_keeps_its_shape_until_something_touches_it()
    {
        HangRope(8, loadMass: 1, out var segments);
        foreach (var segment in segments) segment.Sleep();
        // The load has to sleep too, or it would fall and pull the links awake. The check below is
        // for a height of exactly 0.
        Scenes.FindComponents<Rigidbody>().First(body => body.Name == "load").Sleep();
        RunSeconds(1);
        Assert.All(segments, segment => Assert.Equal(0, segment.Position.Y));
        segments[3].AddForce(new Vector3(0, -1, 0), ForceMode.Impulse);
        RunSeconds(0.5f);
        Assert.True(segments[3].Position.Y < -0.1f);
    }

    /// <summary>
    /// Capsules of 0.25 length in a horizontal row from the origin, with a load at the free end, soft links and a hard cap.
    /// </summary>
    static Rigidbody HangRope(int links, float loadMass, out Rigidbody[] segments)
    {
        const float length = 0.25f;
        segments = new Rigidbody[links];
        var previous = new SceneObject("anchor").Add<Rigidbody>();
        previous.IsKinematic = true;
        for (int i = 0; i < links; i++)
        {
            var o = new SceneObject("segment") { LocalPosition = new Vector3((i + 0.5f) * length, 0, 0) };
            // The capsule's long axis is its local Y. This turn points local +Y to world -X, back
            // to the origin, so (0, 1, 0) is a link's near end and (0, -1, 0) its far end.
            o.LocalEulerAngles = new Vector3(0, 0, 90);
            // The ends lie at local y = 1 and -1, so a scale of half the length puts them 0.25
            // apart.
            o.LocalScale = new Vector3(0.12f, length / 2, 0.12f);
            o.Add<CapsuleCollider>();
            var body = o.Add<Rigidbody>();
            (body.Mass, body.Inertia) = (1.5f, new Vector3(0.02f));
            // The near end is hung on the far end of the link before. The first link hangs on the
            // anchor's own origin, as the anchor has no length.
            Link(body, previous, new Vector3(0, 1, 0), i == 0 ? default : new Vector3(0, -1, 0), 1);
            previous = segments[i] = body;
        }

        var load = Ball(new Vector3(links * length + 0.5f, 0, 0));
        load.Owner.Get<Rigidbody>()!.Name = "load";
        load.Mass = loadMass;
        // A load of 30 is 20 times as heavy as a link and passes that ratio on; for a load of 1
        // the ratio is below 1 and is raised to 1 in the helper.
        Link(load, previous, new Vector3(-0.5f, 0, 0), new Vector3(0, -1, 0), loadMass / 1.5f);
        return load;
    }

    static void Link(Rigidbody body, Rigidbody to, Vector3 anchor, Vector3 connectedAnchor, float massScale)
    {
        var joint = body.Owner.Add<Joint>();
        (joint.ConnectedBody, joint.Anchor, joint.ConnectedAnchor) = (to, anchor, connectedAnchor);
        (joint.LinearSpring, joint.LinearDamper, joint.MaxStretch) = (300_000, 6_000, 0.05f);
        joint.MassScale = MathF.Max(1, massScale);
    }
}
