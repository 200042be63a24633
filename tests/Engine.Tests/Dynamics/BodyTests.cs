/*
 * Checks how a rigid body takes up pushes, gravity, moved parents, scale, speed caps and script
 * control. The usual path is to build boxes or balls, change them directly or through their scene
 * object, run whole frames of one step, then compare the body's physics place and its owner's
 * drawn place with numbers worked out by hand. Most bodies pass through a helper that takes away
 * gravity and angular damping, so that nothing but the tested cause moves them. Several tests run
 * one frame first, so that the change they test meets a body that has already been stepped.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

public sealed class BodyTests : PhysicsTest
{
    /// <summary>
    /// With mass 2 and a push of 1, force gives 1/2 * Step and impulse 1/2, while the two modes
    /// that leave mass out give Step and 1.
    /// </summary>
    [Theory]
    [InlineData(ForceMode.Force, 0.5f * Step)]
    [InlineData(ForceMode.Acceleration, Step)]
    [InlineData(ForceMode.Impulse, 0.5f)]
    [InlineData(ForceMode.VelocityChange, 1)]
    public void A_push_acts_in_the_coming_step_as_its_mode_says(ForceMode mode, float speed)
    {
        var body = Weightless(Box(default));
        body.Mass = 2;
        body.AddForce(Vector3.UnitX, mode);
        RunFrames(1);
        AssertNear(new Vector3(speed, 0, 0), body.Velocity, 1e-4f);
    }

    [Fact]
    public void Gravity_counts_from_the_first_step_and_changes_at_once()
    {
        var body = Box(default);
        RunFrames(1);
        // One step gives -24 / 60 = -0.4. With gravity gone, the next step must leave that speed
        // as it is, neither adding to it nor taking it back.
        Assert.Equal(-24 * Step, body.Velocity.Y, 1e-4f);
        Physics.Gravity = default;
        RunFrames(1);
        Assert.Equal(-24 * Step, body.Velocity.Y, 1e-4f);
    }

    [Fact]
    public void A_push_off_the_centre_turns_the_body_about_its_centre_of_mass()
    {
        var body = Weightless(Box(default));
        body.CenterOfMass = new Vector3(0, -0.5f, 0);
        body.Inertia = Vector3.One;
        // The spot lies 1 above the centre of mass, so the blow turns by (0, 1, 0) x (0, 0, 1) =
        // (1, 0, 0). At that spot the turn adds another 1 along Z to the linear 1, hence 2. Both
        // are read without a step in between, so an impulse has to show at once.
        body.AddForceAt(new Vector3(0, 0, 1), new Vector3(0, 0.5f, 0), ForceMode.Impulse);
        AssertNear(new Vector3(1, 0, 0), body.AngularVelocity, 1e-4f);
        AssertNear(new Vector3(0, 0, 2), body.VelocityAt(new Vector3(0, 0.5f, 0)), 1e-4f);

        RunSeconds(0.5f);
        // The centre of mass flies straight, 0.5 in half a second, while the object's origin
        // circles round it. The second check ties the drawn object to the physics place.
        AssertNear(new Vector3(0, -0.5f, 0.5f), body.WorldCenterOfMass);
        AssertNear(body.WorldCenterOfMass, body.Owner.ToWorld(new Vector3(0, -0.5f, 0)), 1e-3f);
    }

    [Fact]
    public void A_moved_ancestor_carries_live_bodies_along_and_leaves_their_velocity_alone()
    {
        var stage = new SceneObject("stage");
        var body = Weightless(Box(new Vector3(1, 0, 0), parent: stage));
        body.Velocity = new Vector3(0, 0, 3);
        RunFrames(1);

        stage.LocalPosition = new Vector3(10, 0, 0);
        stage.LocalEulerAngles = new Vector3(0, 90, 0);
        // After one step the body is at (1, 0, 3 * Step) within the stage. A quarter turn about Y
        // makes that (3 * Step, 0, -1), and the stage's shift adds 10. The velocity stays in world
        // axes, so the next step still moves the body along Z.
        AssertNear(new Vector3(10 + 3 * Step, 0, -1), body.Position, 1e-3f);
        AssertNear(new Vector3(0, 0, 3), body.Velocity);
        RunFrames(1);
        AssertNear(new Vector3(10 + 3 * Step, 0, -1 + 3 * Step), body.Owner.Position, 1e-3f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Below_a_moving_body_a_kinematic_one_goes_along_and_a_free_one_keeps_its_own_way(bool isInterpolated)
    {
        var platform = Weightless(Box(default));
        (platform.IsKinematic, platform.IsInterpolated) = (true, isInterpolated);
        var anchor = Box(new Vector3(0, 3, 0), parent: platform.Owner);
        anchor.IsKinematic = true;
        var free = Weightless(Box(new Vector3(0, 6, 0), parent: platform.Owner));
        free.Velocity = new Vector3(0, 0, 1);
        for (int i = 1; i <= 60; i++)
        {
            platform.MoveTo(new Vector3(i / 30f, 0, 0));
            RunFrames(1);
        }

        // The platform gets no new target here and stays at x = 2, while the free box flies on,
        // which makes 62 steps in all for it.
        RunFrames(2);
        AssertNear(new Vector3(2, 3, 0), anchor.Position, 1e-3f);
        AssertNear(new Vector3(0, 6, 62 * Step), free.Position, 0.01f);
        // The free body's object is a child of the platform, so its local place has to be
        // corrected against the parent's motion to stay where physics has it.
        AssertNear(free.Position, free.Owner.Position, 1e-3f);
        Assert.Equal(anchor, Raycast(new Vector3(2, 3, -5)));

        static Rigidbody? Raycast(Vector3 from) =>
            Physics.Raycast(from, Vector3.UnitZ, out var hit) ? hit.Body : null;
    }

    [Fact]
    public void Places_that_an_object_only_passes_within_a_frame_touch_nothing()
    {
        var still = Weightless(Box(default));
        var passing = Weightless(Box(new Vector3(5, 0, 0)));
        RunFrames(1);
        passing.Owner.LocalPosition = default;
        // The two boxes overlap at this moment. Queries see objects that have just been moved, so
        // asking here checks that a place seen by a query alone causes no push in the later steps.
        Assert.True(Physics.Raycast(new Vector3(0, 5, 0), -Vector3.UnitY));
        passing.Owner.LocalPosition = new Vector3(5, 0, 0);
        RunFrames(10);
        AssertNear(default, still.Owner.Position, 1e-5f);
        AssertNear(new Vector3(5, 0, 0), passing.Owner.Position, 1e-5f);
    }

    [Fact]
    public void An_interpolated_body_is_drawn_between_its_last_two_steps()
    {
        var body = Weightless(Box(default));
        body.IsInterpolated = true;
        body.Velocity = new Vector3(60, 0, 0);
        RunFrames(2);
        // At speed 60 a step covers 1, so two steps end at x = 2. A quarter of a step more is too
        // short for a third one, so the object is drawn a quarter of the way from 1 to 2, while
        // the body itself stays at 2.
        RunFrames(1, Step / 4);
        AssertNear(new Vector3(1.25f, 0, 0), body.Owner.Position, 1e-3f);
        AssertNear(new Vector3(2, 0, 0), body.Position, 1e-3f);

        // Moving the parent meanwhile moves both the interpolated and the physics position.
        body.Owner.SetParent(new SceneObject("parent"));
        body.Owner.Parent!.LocalPosition = new Vector3(0, 1, 0);
        Assert.Equal(1, body.Position.Y, 1e-3f);
    }

    [Fact]
    public void Colliders_belong_to_the_nearest_body_above_and_find_another_when_it_goes()
    {
        var root = new SceneObject("root");
        var child = new SceneObject("child", root) { LocalPosition = new Vector3(2, 0, 0) };
        var collider = child.Add<BoxCollider>();
        Assert.True(collider.Body == null);

        var rootBody = Weightless(root.Add<Rigidbody>());
        RunFrames(1);
        Assert.Equal(rootBody, collider.Body);
        // The only shape sits on the child, 2 to the side, and the centre of mass follows the
        // shape instead of the body's own origin.
        AssertNear(new Vector3(2, 0, 0), rootBody.WorldCenterOfMass);

        var childBody = Weightless(child.Add<Rigidbody>());
        RunFrames(1);
        Assert.Equal(childBody, collider.Body);

        childBody.Destroy();
        // No frame runs between the change and the check, here and after the detaching below, so
        // the collider has to look for its body at once.
        Assert.Equal(rootBody, collider.Body);
        child.SetParent(null);
        Assert.True(collider.Body == null);
    }

    [Fact]
    public void Shapes_follow_the_scale_of_the_tree()
    {
        var root = new SceneObject("root") { LocalScale = new Vector3(2, 4, 6) };
        var child = new SceneObject("child", root) { LocalPosition = new Vector3(1, 0, 0) };
        var box = child.Add<BoxCollider>();
        box.Center = new Vector3(0.5f, 0, 0);
        var bounds = box.Bounds;
        // The child's offset 1 and the box's centre 0.5 are both scaled by 2, which puts the
        // middle at x = 3. The half sizes become 1, 2 and 3, so x runs from 2 to 4.
        AssertNear(new Vector3(2, -2, -3), bounds.Min, 1e-4f);
        AssertNear(new Vector3(4, 2, 3), bounds.Max, 1e-4f);

        root.LocalScale = Vector3.One;
        AssertNear(new Vector3(1, -0.5f, -0.5f), box.Bounds.Min, 1e-4f);
    }

    [Fact]
    public void Speeds_stay_below_their_caps()
    {
        var body = Weightless(Box(default));
        (body.MaxLinearSpeed, body.MaxAngularSpeed) = (5, 2);
        body.Velocity = new Vector3(100, 0, 0);
        body.AngularVelocity = new Vector3(0, 30, 0);
        RunFrames(1);
        Assert.Equal(5, body.Velocity.Length(), 1e-3f);
        // The lower bound makes sure that the spin is cut down to its cap and not simply stopped.
        Assert.InRange(body.AngularVelocity.Length(), 1.9f, 2.001f);
    }

    /// <summary>Within one step it would take along all that touches it, and whatever it hangs on.</summary>
    [Theory]
    [InlineData(float.NaN, 0)]
    [InlineData(float.PositiveInfinity, 0)]
    [InlineData(0, float.NaN)]
    public void A_body_whose_speed_overflows_stays_where_it_was(float speed, float turn)
    {
        Floor();
        Rigidbody[] bodies = [Box(new Vector3(0, 0.5f, 0)), Box(new Vector3(0, 1.5f, 0)), Box(new Vector3(0, 4, 0))];
        bodies[2].IsKinematic = true;
        // The kinematic box at height 4 holds the second box by a point 2.5 below itself, which is
        // that box's centre at 1.5. The lower box therefore touches the floor and the second box,
        // and the second hangs on the third: the ways by which a broken speed could spread.
        var joint = bodies[1].Owner.Add<Joint>();
        (joint.ConnectedBody, joint.ConnectedAnchor) = (bodies[2], new Vector3(0, -2.5f, 0));

        RunSeconds(0.5f);
        var places = Array.ConvertAll(bodies, static body => body.Position);
        (bodies[0].Velocity, bodies[0].AngularVelocity) = (new Vector3(speed, 0, 0), new Vector3(turn, 0, 0));
        for (int i = 0; i < 120; i++)
        {
            RunFrames(1);
            // Places are compared after each frame, so a jump that is later undone fails too. A
            // NaN place also fails, since its distance is never within the tolerance.
            for (int at = 0; at < bodies.Length; at++) AssertNear(places[at], bodies[at].Position);
        }

        Assert.All(bodies, static body => Assert.True(body.IsSleeping));
        Assert.Equal(3, TakeProblems().Length);
    }

    [Fact]
    public void The_world_stands_still_under_script_and_physics_callbacks_go_on()
    {
        var body = Box(default);
        var probe = body.Owner.Add<StepProbe>();
        Physics.Mode = PhysicsMode.Script;
        RunFrames(10);
        // A tolerance of 0 demands that the box has not moved at all, though the probe is called
        // once in each of the ten frames.
        AssertNear(default, body.Owner.Position, 0);
        Assert.Equal(10, probe.Steps);

        Physics.Simulate(Step);
        // The object's place is read straight after the call, with no frame to carry it over from
        // the physics world.
        Assert.True(body.Owner.Position.Y < 0);
    }

    [Fact]
    public void An_explosion_throws_things_away_and_up_less_the_farther_they_are()
    {
        var near = Weightless(Box(new Vector3(1.5f, 0, 0)));
        var far = Weightless(Box(new Vector3(-2.5f, 0, 0)));
        var outside = Weightless(Box(new Vector3(0, 0, 9)));
        // The blast sits at the origin and reaches 4: the boxes at 1.5 and 2.5 are within it, the
        // one at 9 is not. Velocities are read without running a step.
        foreach (var body in new[] { near, far, outside }) body.AddExplosion(4, default, 4, upwards: 1);
        Assert.True(near.Velocity.X > 0 && near.Velocity.Y > 0 && far.Velocity.X < 0);
        Assert.True(near.Velocity.Length() > far.Velocity.Length());
        Assert.Equal(default, outside.Velocity);
    }

    [Fact]
    public void A_body_that_was_switched_off_for_a_while_keeps_its_damping()
    {
        var body = Weightless(Ball(default));
        // The body has to have been in the world once before it is switched off; the test is about
        // its return with a damping of 0. Any damping picked up on the way would slow the spin
        // within the 60 steps.
        RunFrames(1);
        body.Owner.SetActive(false);
        body.Owner.SetActive(true);
        body.AngularVelocity = Vector3.UnitY;
        RunSeconds(1);
        Assert.Equal(1, body.AngularVelocity.Y, 1e-3f);
    }

    /// <summary>
    /// Returns the body it was given, so it can be wrapped around the call that creates one.
    /// Angular damping has to go as well, or the exact spins expected here would fade.
    /// </summary>
    static Rigidbody Weightless(Rigidbody body)
    {
        body.UsesGravity = false;
        body.AngularDamping = 0;
        return body;
    }

    sealed class StepProbe : Component
    {
        public int Steps { get; private set; }

        public override void OnPhysicsStep() => Steps++;
    }
}
