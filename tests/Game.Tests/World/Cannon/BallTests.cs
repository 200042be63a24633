using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Dynamics;

namespace Game.Tests.World.Cannon;

public sealed class BallTests : CannonTest
{
    static readonly Vector3 s_far = new(0, 5000, 0);

    [Fact]
    public void Each_hit_takes_its_share_of_the_speed_until_the_ball_is_slow()
    {
        var ball = Fly(new Vector3(0, 0, 40));
        var wall = new SceneObject("Wall") { LocalPosition = new Vector3(0, 9000, 0) }.Add<BoxCollider>();
        foreach (float speed in new[] { 20, 16, 12.8f, 10.24f, 8.192f, 8.192f })
        {
            Hit(ball, wall);
            Assert.Equal(speed, ball.Get<Rigidbody>()!.Velocity.Length(), 0.001f);
        }
    }

    [Theory]
    [InlineData(-0.3f)]
    [InlineData(0.3f)]
    public void A_toy_that_explodes_slows_the_ball_wherever_it_is_hit(float height)
    {
        Physics.Gravity = Vector3.Zero;
        var tnt = Assets.Load<SceneObject>("entities/Tnt_2").Clone(s_far, Quaternion.Identity);
        var body = Fly(new Vector3(0, 0, 60), s_far + new Vector3(0, height, -4)).Get<Rigidbody>()!;
        RunFrames(8);
        Assert.True(tnt == null);
        Assert.InRange(body.Velocity.Length(), 0, 20);
    }

    [Fact]
    public void Toys_that_let_the_ball_pass_slow_it_once_each()
    {
        var first = AddToy<ThinToy>(s_far + new Vector3(50, 0, 0));
        var second = AddToy<ThinToy>(s_far + new Vector3(60, 0, 0));
        var ball = Fly(new Vector3(0, 0, 40));
        var body = ball.Get<Rigidbody>()!;
        float[] speeds = [.. new[] { first, first, second, second }.Select(toy =>
        {
            Hit(ball, toy.Get<BoxCollider>()!);
            return body.Velocity.Length();
        })];
        Assert.Equal([22, 22, 7.7f, 7.7f], speeds.Select(static speed => MathF.Round(speed, 3)));
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]     // only what touches the toy that was hit
    public void The_first_toy_hit_takes_its_neighbours_along(bool groupOnly, bool moves)
    {
        Obstacle.MaintainContactGraph = groupOnly;
        var hit = AddToy<Obstacle>(s_far);
        var near = AddToy<Obstacle>(s_far + new Vector3(3, 0, 0));
        var far = AddToy<Obstacle>(s_far + new Vector3(9, 0, 0));
        RunFrames(2);
        Hit(Fly(new Vector3(0, 0, 40)), hit.Get<BoxCollider>()!);
        Assert.Equal((moves, false), (near.Body!.Velocity.Length() > 0.1f, far.Body!.Velocity.Length() > 0.1f));
    }

    [Theory]
    [InlineData(0, 0, 1, 2.6)]       // hardly moves
    [InlineData(20, 0, 0, 3.6)]      // lives its time
    [InlineData(0, 0, 60, 1.2)]      // flies past the level
    public void A_ball_ends_when_nothing_more_can_come_of_it(float x, float y, float z, double seconds)
    {
        Physics.Gravity = Vector3.Zero;
        var ball = Fly(new Vector3(x, y, z), new Vector3(0, 9, -26));
        RunFrames((int)(seconds * 60) - 10);
        Assert.False(ball.IsDestroyed);
        RunFrames(20);
        Assert.True(ball.IsDestroyed);
    }

    [Theory]
    [InlineData(12, 8)]
    [InlineData(2, 2)]
    [InlineData(0.5f, 1)]
    public void A_boost_lasts_from_the_next_step_until_a_toy_used_it(float armed, float scale)
    {
        var ball = Fly(new Vector3(0, 0, 1));
        ball.ArmImpactBoost(armed);
        Assert.Equal(1, ball.ImpactScale);
        ball.OnPhysicsStep();
        ball.OnPhysicsStep();
        Assert.Equal(scale, ball.ImpactScale);
        ball.NotifyImpactBoostUsed();
        ball.OnPhysicsStep();
        Assert.Equal(1, ball.ImpactScale);
    }

    [Fact]
    public void A_small_ball_lies_on_the_floor_as_large_as_it_looks()
    {
        var floor = new SceneObject("Floor") { Layer = Layers.Find("Ground") }.Add<BoxCollider>();
        floor.Size = new Vector3(100, 1, 100);
        var sphere = Fly(Vector3.Zero, new Vector3(0, 6, 0), radius: 0.2f).Get<SphereCollider>()!;
        RunFrames(20);
        Assert.Equal(0.2f, sphere.Radius);
        RunFrames(40);
        Assert.Equal(0.38f, sphere.Radius);
    }

    Ball Fly(Vector3 velocity, Vector3? from = null, float radius = 0.38f)
    {
        var ball = Cannon.SpawnExtraBall()!;
        var body = ball.Get<Rigidbody>()!;
        ball.Position = from ?? new Vector3(0, 100, 0);
        ball.Get<SphereCollider>()!.Radius = radius;
        body.IsKinematic = false;
        body.UsesGravity = true;
        body.Velocity = velocity;
        var component = ball.Get<Ball>()!;
        component.Launch(velocity);
        component.OnPhysicsStep();
        return component;
    }

    /// <summary>Reports a hit without the physical collision, which would change the speed, too.</summary>
    static void Hit(Ball ball, Collider other) => ball.OnContactBegin(new Contact
    {
        Own = ball.Get<SphereCollider>()!,
        Other = other,
        RelativeVelocity = ball.Get<Rigidbody>()!.Velocity,
        Impulse = default,
        Points = [new ContactPoint(other.Owner.Position, Vector3.UnitY)],
    });

    sealed class ThinToy : Obstacle
    {
        public override bool BallPunchesThrough(float impactSpeed) => true;
    }
}
