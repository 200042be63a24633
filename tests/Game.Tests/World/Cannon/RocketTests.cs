using System.Numerics;
using Core.Gameplay;
using Engine.Content;
using Engine.Dynamics;

namespace Game.Tests.World.Cannon;

public sealed class RocketTests : CannonTest
{
    readonly PiercingSettings m_settings = new() { LaunchLift = 0 };

    public RocketTests()
    {
        m_settings.ExplodeOn = Layers.Mask("Ground");
        m_settings.ExplosionVfx = SceneObject.CreateTemplate("Bang");
    }

    [Fact]
    public void A_rocket_flies_through_all_toys_on_its_line()
    {
        Obstacle[] toys = [AddToy<Obstacle>(new Vector3(0, 8, -6)), AddToy<Obstacle>(new Vector3(0, 8, -3)),
            AddToy<Obstacle>(new Vector3(0, 8, 0))];
        var beside = AddToy<Obstacle>(new Vector3(5, 8, -3));
        var rocket = Launch(new Vector3(0, 8, 0));
        RunFrames(30);
        Assert.All(toys, static toy => Assert.True(toy.Completed));
        Assert.False(beside.Completed);
        Assert.Equal(60, rocket.Get<Rigidbody>()!.Velocity.Length(), 0.01f);
    }

    [Fact]
    public void A_wormhole_swallows_it_like_any_ball()
    {
        var wormhole = Assets.Load<SceneObject>("entities/Wormhole_2").Clone(new Vector3(0, 8, 0), Quaternion.Identity);
        var behind = AddToy<Obstacle>(new Vector3(0, 8, 6));
        var rocket = Launch(new Vector3(0, 8, 0));
        RunFrames(40);
        Assert.Equal((true, true, false), (wormhole.IsDestroyed, rocket.IsDestroyed, behind.Completed));
    }

    [Fact]
    public void Everything_else_hangs_in_the_air_while_any_rocket_is_among_toys()
    {
        var gravity = Physics.Gravity;
        AddToy<HardToy>(new Vector3(0, 8, 0), size: 12);
        AddToy<HardToy>(new Vector3(20, 8, 0), size: 12);
        var (first, second) =
            (Launch(new Vector3(0, 8, 0), new Vector3(0, 8, -8)), Launch(new Vector3(20, 8, 0), new Vector3(20, 8, -8)));
        RunFrames(3);
        Assert.Equal(Vector3.Zero, Physics.Gravity);
        first.Owner.DestroyNow();
        Assert.Equal(Vector3.Zero, Physics.Gravity);
        second.Owner.DestroyNow();
        Assert.Equal(gravity, Physics.Gravity);
    }

    [Fact]
    public void It_ends_with_a_bang_where_it_should_and_knows_when()
    {
        var wall = new SceneObject("Wall") { Layer = Layers.Find("Ground"), LocalPosition = new Vector3(0, 8, 20.5f) }
            .Add<BoxCollider>();
        wall.Size = new Vector3(40, 40, 1);
        var rocket = Launch(new Vector3(0, 8, 50), new Vector3(0, 8, -10));
        Assert.True(rocket.RocketLandsAhead(out float eta));
        Assert.Equal(0.5f, eta, 0.01f);
        RunFrames(26);
        Assert.False(rocket.IsDestroyed);
        RunFrames(8);
        Assert.True(rocket.IsDestroyed);
        m_settings.ExplodeOn = 0;
        Assert.False(Launch(new Vector3(0, 8, 50)).RocketLandsAhead(out _));
    }

    [Fact]
    public void It_falls_once_a_machine_or_a_rope_has_stopped_it()
    {
        new SceneObject("Wall") { LocalPosition = new Vector3(0, 8, 0) }.Add<BoxCollider>().Size = new Vector3(9, 9, 1);
        var rocket = Launch(new Vector3(0, 8, 20));
        RunFrames(90);
        Assert.True(rocket.Owner.Position.Y < 0, $"hangs at {rocket.Owner.Position}");
    }

    [Fact]
    public void It_starts_above_its_target_and_bends_towards_it()
    {
        m_settings.LaunchLift = 30;
        var target = new Vector3(0, 8, 20);
        var body = Launch(target, new Vector3(0, 8, -26)).Get<Rigidbody>()!;
        Assert.Equal(30, MathF.Asin(body.Velocity.Y / 60) * 180 / MathF.PI, 0.1f);
        float nearest = float.MaxValue;
        for (int i = 0; i < 60; i++)
        {
            RunFrames(1);
            if (body == null) break;
            nearest = MathF.Min(nearest, Vector3.Distance(body.Position, target));
        }

        Assert.True(nearest < 1, $"missed by {nearest}");
    }

    Ball Launch(Vector3 target, Vector3? from = null)
    {
        var rocket = Cannon.SpawnExtraBall()!;
        rocket.Position = from ?? new Vector3(0, 8, -20);
        var ball = rocket.Get<Ball>()!;
        ball.ConfigurePiercing(m_settings);
        ball.SetStraightTarget(target);
        Cannon.LaunchBallStraight(rocket, target, 60, spin: false);
        return ball;
    }

    /// <summary>Stays where it is, whatever goes through it.</summary>
    sealed class HardToy : Obstacle
    {
        public override bool DetonatesOnPierce => true;

        public override void Explode(float strength, float impactSpeed) { }
    }
}
