/*
 * Checks motion that is hard on a stepped simulation: balls that cross more than a wall's
 * thickness in one step, toys that are disturbed as they fall asleep, and things that ride on or
 * are pushed by a moving body. The later tests cover materials, meaning how two bounce values
 * combine and how friction holds or releases a box on a slope. Expected numbers come from plain
 * mechanics with gravity 24 and 60 steps a second. Where the outcome depends on timing, a loop
 * shifts the start so that many timings are tried.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

/// <summary>Fast balls, moving tables and materials.</summary>
public sealed class MotionTests : PhysicsTest
{
    [Fact]
    public void A_fast_ball_never_passes_a_thin_table()
    {
        Physics.Gravity = default;
        var table = new SceneObject("table").Add<BoxCollider>();
        table.Size = new Vector3(12, 12, 0.02f);
        var ball = Ball(default, 0.15f);
        ball.IsSwept = true;
        for (int shot = 0; shot < 300; shot++)
        {
            // One ball is used again for each shot. The shifted start makes its steps end at ever
            // different distances from the table, and speeds of 20 to 80 cover 0.33 to 1.33 a step
            // against a thickness of 0.02.
            ball.Position = new Vector3(0.1f, 0.05f, -5 - shot * 0.0137f);
            ball.Velocity = new Vector3((shot % 7 - 3) * 2, 0, 20 + shot % 4 * 20);
            RunFrames(20);
            Assert.True(ball.Position.Z < 0, $"shot {shot} passed");
        }
    }

    [Fact]
    public void A_toy_stirred_in_the_very_step_in_which_it_falls_asleep_wakes_up()
    {
        Floor();
        // The exact step in which a toy falls asleep is not known here, so a range of waiting
        // times is tried with fresh toys.
        for (int frames = 55; frames < 70; frames++)
        {
            var (lifted, pushed) = (Box(new Vector3(0, 0.5f, 0)), Box(new Vector3(5, 0.5f, 0)));
            RunFrames(frames);
            lifted.Position = new Vector3(0, 5, 0);
            pushed.AddForce(new Vector3(0, 9, 0), ForceMode.VelocityChange);
            RunSeconds(0.2f);
            // Twelve steps of gravity give -4.8. The pushed toy climbs from 0.5 to nearly 1.8 in
            // the same time. A toy that went on sleeping would show no speed and stay where it
            // was.
            Assert.True(lifted.Velocity.Y < -4, $"The lifted toy hangs in the air after {frames} frames.");
            Assert.True(pushed.Position.Y > 1.5f, $"The pushed toy stands still after {frames} frames.");
            // Destroyed at once, so the next round's toys do not start inside these.
            lifted.Owner.DestroyNow();
            pushed.Owner.DestroyNow();
        }
    }

    [Fact]
    public void A_ball_fired_out_of_its_sleep_hits_in_its_first_step()
    {
        Physics.Gravity = default;
        var wall = new SceneObject("wall") { LocalPosition = new Vector3(0, 0, 0.6f) }.Add<BoxCollider>();
        wall.Size = new Vector3(4, 4, 0.02f);
        var ball = Ball(default, 0.2f);
        (ball.IsSwept, ball.IsKinematic) = (true, true);
        // A kinematic ball that is not moved falls asleep in this time, and the next line makes
        // sure of it before the shot.
        RunSeconds(2);
        Assert.True(ball.IsSleeping);
        ball.IsKinematic = false;
        // A step at this speed covers 1.25, while the wall's near face is only 0.39 from the
        // ball's surface. The sweep has to work in the very first step after waking, or the ball
        // would end up behind the wall.
        ball.Velocity = new Vector3(0, 0, 75);
        RunSeconds(0.5f);
        Assert.True(ball.Position.Z < 0.41f);
    }

    [Theory]
    [InlineData(false, 2, 1, 0.1f)] // friction alone carries low stacks on a gentle table
    [InlineData(true, 8, 3, 0.03f)] // pushed along with it, a column stands even when the table turns back at once
    public void Toys_ride_on_a_table_that_moves_to_and_fro(bool isPushed, int height, float speed, float drift)
    {
        var table = new SceneObject("table");
        table.Add<BoxCollider>().Size = new Vector3(8, 1, 4);
        var carrier = table.Add<Rigidbody>();
        carrier.IsKinematic = true;
        var toys = new List<Rigidbody>();
        for (int i = 0; i < height; i++) toys.Add(Box(new Vector3(0, 1 + i, 0)));
        RunFrames(1);

        // The toys' places relative to the table are kept after the first frame, and the drift at
        // the end is measured against them.
        var offsets = toys.ConvertAll(toy => toy.Position - table.Position);
        float velocity = 0, x = 0;
        for (int i = 1; i <= 600; i++)
        {
            // The pushed table reverses at full speed each time i reaches a multiple of 60. The
            // other follows a cosine, whose gentle changes leave the carrying to friction.
            float next = isPushed ? (i / 60 % 2 == 0 ? speed : -speed) : speed * MathF.Cos(i * Step);
            // This is the acceleration that takes the table from its old speed to the new one
            // within a step; turning from 3 to -3 gives -360. Given to the toys as well, it spares
            // friction the work, which would never hold a column of eight.
            var push = new Vector3((next - velocity) / Step, 0, 0);
            (velocity, x) = (next, x + next * Step);
            carrier.MoveTo(new Vector3(x, 0, 0));
            if (isPushed) toys.ForEach(toy => toy.AddForce(push, ForceMode.Acceleration));
            RunFrames(1);
        }

        for (int i = 0; i < toys.Count; i++) AssertNear(offsets[i], toys[i].Position - table.Position, drift);
    }

    [Fact]
    public void A_kinematic_move_pushes_and_a_teleport_does_not()
    {
        Physics.Gravity = default;
        var pusher = Box(default);
        pusher.IsKinematic = true;
        var toy = Box(new Vector3(2, 0, 0));
        for (int i = 1; i <= 60; i++)
        {
            pusher.MoveTo(new Vector3(i / 60f * 2, 0, 0), Angles.FromEuler(0, 0, 0));
            RunFrames(1);
        }

        AssertNear(new Vector3(2, 0, 0), pusher.Position, 1e-3f);
        // The pusher ends at 2 with a speed of 2. Boxes of size 1 touch with their centres 1
        // apart, so the toy must be near 3 or beyond and have about the same speed.
        Assert.True(toy.Position.X > 2.9f);
        Assert.InRange(toy.Velocity.X, 1.5f, 2.5f);

        toy.Velocity = default;
        toy.Position = new Vector3(20, 0, 0);
        // The pusher jumps by 16 and lands with a gap of 1 to the toy. If the jump counted as
        // motion, it would sweep along at a huge speed and could hit the toy.
        pusher.Position = new Vector3(18, 0, 0);
        RunFrames(30);
        AssertNear(new Vector3(20, 0, 0), toy.Position, 1e-3f);
    }

    /// <summary>
    /// The bounce values are 0.8 and 0.2: their average is 0.5, the smaller 0.2, the product 0.16
    /// and the larger 0.8. Where the two sides name different rules, the row shows which one wins,
    /// whichever side it comes from.
    /// </summary>
    [Theory]
    [InlineData(CombineRule.Average, CombineRule.Average, 0.5f)]
    [InlineData(CombineRule.Average, CombineRule.Minimum, 0.2f)]
    [InlineData(CombineRule.Multiply, CombineRule.Minimum, 0.16f)]
    [InlineData(CombineRule.Maximum, CombineRule.Average, 0.8f)]
    public void Two_materials_bounce_by_the_later_of_their_rules(CombineRule ball, CombineRule floor, float bounce)
    {
        Physics.Gravity = default;
        Floor().Material = new PhysicsMaterial { Bounciness = 0.2f, BounceRule = floor };
        var body = Ball(new Vector3(0, 2, 0));
        body.Owner.Get<Collider>()!.Material = new PhysicsMaterial { Bounciness = 0.8f, BounceRule = ball };
        body.Velocity = new Vector3(0, -10, 0);
        RunSeconds(0.5f);
        Assert.Equal(10 * bounce, body.Velocity.Y, 0.2f);
    }

    [Fact]
    public void A_swapped_material_counts_for_what_touches_already()
    {
        var floor = Floor();
        floor.Owner.LocalEulerAngles = new Vector3(0, 0, 20);
        var turned = Angles.FromEuler(0, 0, 20);
        var box = Box(default);
        // The floor's top is 0.5 above its centre and the box is half as high again, so 1 along
        // the slope's own Y sets the box flush on it.
        box.Owner.SetPlace(floor.Owner.ToWorld(new Vector3(0, 1, 0)), turned);
        RunSeconds(1);
        Assert.True(box.Velocity.Length() < 0.01f);

        var ice = new PhysicsMaterial { StaticFriction = 0, DynamicFriction = 0, FrictionRule = CombineRule.Minimum };
        // The box is at rest and touching when its material changes, so the new friction has to
        // reach a contact that already exists.
        box.Owner.Get<Collider>()!.Material = ice;
        RunSeconds(0.5f);
        // Without friction the box gains 24 * sin(20°), about 8.2 a second, so about 4.1 in half a
        // second.
        Assert.Equal(24 * MathF.Sin(20 * Angles.ToRadians) * 0.5f, box.Velocity.Length(), 0.5f);
    }

    [Fact]
    public void Static_friction_holds_what_would_slide_by_the_dynamic_one()
    {
        var floor = Floor();
        floor.Owner.LocalEulerAngles = new Vector3(0, 0, 25);
        // The slope of 25 degrees needs a friction of tan(25°), about 0.47, to hold a box. That
        // lies between the two values, so static friction holds it and dynamic friction does not.
        floor.Material = new PhysicsMaterial { StaticFriction = 0.8f, DynamicFriction = 0.1f };
        var box = Box(default);
        box.Owner.Get<Collider>()!.Material = floor.Material;
        box.Owner.SetPlace(floor.Owner.ToWorld(new Vector3(0, 1, 0)), floor.Owner.Rotation);
        RunSeconds(0.5f);
        Assert.True(box.Velocity.Length() < 0.05f);
        // Local -X points downhill here. The nudge of 1 breaks the static hold, after which the
        // box gains about 8 a second and passes 3 well within the time.
        box.AddForce(Vector3.Transform(new Vector3(-1, 0, 0), floor.Owner.Rotation), ForceMode.VelocityChange);
        RunSeconds(0.5f);
        Assert.True(box.Velocity.Length() > 3);
    }
}
