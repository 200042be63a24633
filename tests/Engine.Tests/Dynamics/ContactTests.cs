/*
 * Checks what components are told when bodies touch, part, or pass through triggers, and what
 * keeps them from touching. A listening component on the tested object counts the callbacks and
 * copies the details of a beginning contact, and the tests read those records after running
 * frames. A second component destroys its own object inside the callback, which tries out changes
 * to the world while contacts are still being told.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Objects;

namespace Engine.Tests.Dynamics;

public sealed class ContactTests : PhysicsTest
{
    [Fact]
    public void Both_sides_hear_of_a_hit_with_its_speed_spot_and_blow()
    {
        Physics.Gravity = default;
        var box = Box(default);
        box.Owner.Get<Collider>()!.Material = new PhysicsMaterial { Bounciness = 0.5f, BounceRule = CombineRule.Maximum };
        var ball = Ball(new Vector3(-3, 0, 0));
        (box.Mass, ball.Mass) = (2, 3);
        var (boxEar, ballEar) = (Listen(box), Listen(ball));
        // The ball has 2 to go before its surface meets the box, about ten steps, so half a second
        // leaves time for the hit and for the parting.
        ball.Velocity = new Vector3(12, 0, 0);
        RunSeconds(0.5f);

        var heard = Assert.Single(boxEar.Begun);
        Assert.Equal(ball.Owner, heard.Other);
        // The speed is that of the other side relative to the listener, so the box hears +12 and
        // the ball -12. The normal points towards the listener in the same way.
        AssertNear(new Vector3(12, 0, 0), heard.Velocity, 0.1f);
        AssertNear(new Vector3(-0.5f, 0, 0), heard.Point, 0.05f);
        AssertNear(Vector3.UnitX, heard.Normal, 0.05f);
        // The box starts at rest and nothing else pushes it, so the blow it took equals its mass
        // of 2 times its final velocity.
        AssertNear(box.Velocity * 2, heard.Impulse, 0.3f);

        var told = Assert.Single(ballEar.Begun);
        AssertNear(-heard.Velocity, told.Velocity, 1e-3f);
        AssertNear(-heard.Impulse, told.Impulse, 1e-3f);
        AssertNear(-heard.Normal, told.Normal, 1e-3f);
        Assert.Equal((1, 1), (boxEar.Ended, ballEar.Ended));
    }

    [Theory]
    [InlineData(0.3f, false)]
    [InlineData(-0.3f, false)]
    [InlineData(0.3f, true)]
    [InlineData(-0.3f, true)]
    public void A_ball_hears_of_a_hit_on_what_vanishes_when_it_is_hit(float height, bool hearsFirst)
    {
        Physics.Gravity = default;
        Box(default).Owner.Add<Vanisher>();
        var ball = Ball(new Vector3(-3, height, 0));
        var ear = Listen(ball);
        (ball.ReceivesContactsFirst, ball.Velocity) = (hearsFirst, new Vector3(12, 0, 0));
        RunSeconds(0.5f);
        AssertNear(new Vector3(-12, 0, 0), Assert.Single(ear.Begun).Velocity, 0.1f);
    }

    [Fact]
    public void A_resting_contact_begins_once_and_ends_when_the_toy_is_lifted()
    {
        Floor();
        var box = Box(new Vector3(0, 0.5f, 0));
        var ear = Listen(box);
        RunFrames(30);
        Assert.Single(ear.Begun);
        Assert.Equal(0, ear.Ended);

        // The box is lifted by setting its place, not by a push, and that too has to end the
        // contact with a callback.
        box.Position = new Vector3(0, 5, 0);
        RunFrames(5);
        Assert.Equal(1, ear.Ended);
    }

    [Fact]
    public void Switching_a_collider_off_ends_contacts_in_silence_and_on_again_renews_them()
    {
        Floor();
        var box = Box(new Vector3(0, 0.5f, 0));
        var ear = Listen(box);
        RunFrames(5);
        var collider = box.Owner.Get<Collider>()!;
        // Off and on again without a frame between them: the old contact is dropped without an end
        // callback, and the next steps report a second beginning.
        collider.Enabled = false;
        collider.Enabled = true;
        RunFrames(5);
        Assert.Equal((2, 0), (ear.Begun.Count, ear.Ended));
    }

    [Fact]
    public void A_resized_collider_keeps_its_contacts()
    {
        Floor();
        var ball = Ball(new Vector3(0, 0.5f, 0));
        var ear = Listen(ball);
        RunFrames(5);
        // The new radius changes the shape while it rests on the floor. The contact has to live on
        // through that, with neither an end nor a second beginning.
        ball.Owner.Get<SphereCollider>()!.Radius = 0.505f;
        RunFrames(5);
        Assert.Equal((1, 0), (ear.Begun.Count, ear.Ended));
    }

    [Fact]
    public void Callbacks_may_destroy_what_touches()
    {
        Floor();
        // The boxes stand side by side with touching faces, 0.02 above the floor, so one that
        // vanishes may be a partner in the contacts of its neighbours.
        for (int i = 0; i < 4; i++) Box(new Vector3(i, 0.52f, 0)).Owner.Add<Vanisher>();
        RunSeconds(0.5f);
        Assert.Empty(Scenes.FindComponents<Vanisher>());
    }

    [Fact]
    public void Layers_excluded_layers_and_ignored_pairs_let_things_pass()
    {
        var floor = Floor();
        floor.Owner.Layer = 3;
        var byMatrix = Box(new Vector3(0, 0.5f, 0));
        byMatrix.Owner.Layer = 4;
        Physics.SetLayersTouch(3, 4, false);
        var byBody = Box(new Vector3(3, 0.5f, 0));
        byBody.ExcludedLayers = 1 << 3;
        var byPair = Box(new Vector3(6, 0.5f, 0));
        var held = Box(new Vector3(9, 0.5f, 0));
        // The boxes get ten frames first, so that the ignored pair is one that already touches and
        // has to be let go.
        RunFrames(10);
        Physics.IgnorePair(byPair.Owner.Get<Collider>()!, floor);
        RunSeconds(0.5f);
        // Half a second of free fall covers about 3, from 0.5 to roughly -2.5, so -1 parts fallen
        // boxes clearly from the held one.
        Assert.All([byMatrix, byBody, byPair], body => Assert.True(body.Owner.Position.Y < -1));
        Assert.Equal(0.5f, held.Owner.Position.Y, 0.01f);
    }

    [Fact]
    public void A_trigger_tells_who_comes_and_goes_at_the_end_of_a_step()
    {
        var trigger = new SceneObject("water").Add<BoxCollider>();
        trigger.IsTrigger = true;
        trigger.Size = new Vector3(4, 2, 4);
        var ear = trigger.Owner.Add<Ear>();
        var box = Box(new Vector3(0, 3, 0));
        var ballEar = Listen(box);
        // The box's underside is 1.5 above the water's top, a fall of about 0.35 seconds, so it
        // enters between the two checks. Its top leaves the lower face after a fall of 4.5, at
        // about 0.61 seconds.
        RunSeconds(0.25f);
        Assert.Equal((0, 0), (ear.Entered, ear.Left));
        RunSeconds(0.25f);
        Assert.Equal((1, 0), (ear.Entered, ear.Left));
        Assert.Equal(1, ballEar.Entered);
        RunSeconds(0.5f);
        Assert.Equal((1, 1), (ear.Entered, ear.Left));

        box.Velocity = default;
        box.UsesGravity = false;
        box.Position = default;
        RunFrames(1);
        // Sleeping inside the trigger must count neither as leaving nor, later, as entering again.
        box.Sleep();
        RunSeconds(1.5f);
        Assert.Equal((2, 1), (ear.Entered, ear.Left));

        box.Owner.Get<Collider>()!.Enabled = false;
        // Switching the collider off tells nothing by itself; the exit arrives with the next step.
        Assert.Equal((2, 1), (ear.Entered, ear.Left));
        RunFrames(1);
        Assert.Equal((2, 2), (ear.Entered, ear.Left));
    }

    static Ear Listen(Rigidbody body) => body.Owner.Add<Ear>();

    sealed record Heard(SceneObject Other, Vector3 Velocity, Vector3 Impulse, Vector3 Point, Vector3 Normal);

    sealed class Ear : Component
    {
        public List<Heard> Begun { get; } = [];

        public int Ended { get; private set; }

        public int Entered { get; private set; }

        public int Left { get; private set; }

        /// <summary>
        /// Copies the values out, because the tests read them long after the callback has returned.
        /// It takes the first point alone and relies on there being one.
        /// </summary>
        public override void OnContactBegin(in Contact contact) => Begun.Add(new Heard(
            contact.Other.Owner, contact.RelativeVelocity, contact.Impulse, contact.Points[0].Position, contact.Points[0].Normal));

        public override void OnContactEnd(in Contact contact) => Ended++;

        public override void OnTriggerEnter(Collider other) => Entered++;

        public override void OnTriggerExit(Collider other) => Left++;
    }

    sealed class Vanisher : Component
    {
        public override void OnContactBegin(in Contact contact) => Owner.DestroyNow();
    }
}
