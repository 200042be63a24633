using System.Numerics;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

/// <summary>Rules that only some effects ask for.</summary>
public sealed class ParticleRuleTests : EngineTest
{
    public ParticleRuleTests() => DrawingModule.Connect();

    [Theory]
    [InlineData(ParticleEnd.Vanish, 0)]
    [InlineData(ParticleEnd.Wait, 3)]
    [InlineData(ParticleEnd.Repeat, 3)]
    public void Old_particles_wait_until_others_need_their_places(ParticleEnd end, int left)
    {
        var system = Create(e => (e.End, e.Lifetime, e.MaxParticles, e.Speed) = (end, 0.1f, 3, 1));
        system.Emit(3);
        RunFrames(30);
        Assert.Equal(left, system.ParticleCount);

        system.EmitAt(new Vector3(50, 0, 0), 1);
        Assert.Equal(Math.Max(left, 1), system.ParticleCount);
        Assert.Equal(50, system.Bounds.Max.X, 0.2f);
    }

    [Theory]
    [InlineData(ParticleScaling.All, 24)]   // 1 away, moved by 1, under a parent and an object that are 4 and 3 times as large
    [InlineData(ParticleScaling.Own, 6)]
    [InlineData(ParticleScaling.Shape, 13)]
    public void Scale_reaches_as_far_as_wanted(ParticleScaling scaling, float place)
    {
        foreach (var space in new[] { ParticleSpace.Local, ParticleSpace.World })
        {
            var parent = new SceneObject("Parent") { LocalScale = new Vector3(4) };
            var system = Create(e =>
                (e.Scaling, e.Space, e.Speed, e.Lifetime, e.Size, e.Shape.Position) = (scaling, space, 1, 10, 1, Vector3.UnitY));
            system.Owner.SetParent(parent, keepWorldPlace: false);
            system.Owner.LocalScale = new Vector3(3);
            system.Emit(1);
            RunFrames(60);
            Assert.Equal(place, system.Bounds.Center.Y, 0.2f);
        }
    }

    [Theory]
    [InlineData(0.5f, false)]
    [InlineData(0.25f, true)]
    public void A_trail_may_outlast_its_particle(float lifetime, bool growsWithSize)
    {
        var trails = new ParticleTrails { Lifetime = lifetime, SizeAffectsLifetime = growsWithSize, DieWithParticles = false };
        var system = Create(e => (e.Lifetime, e.Size, e.Trails) = (0.1f, 2, trails));
        system.Emit(2);
        RunFrames(20);
        Assert.Equal(2, system.ParticleCount);
        RunFrames(20);
        Assert.False(system.IsAlive());
    }

    [Theory]
    [InlineData(ParticleAxes.Space, -1, 0)]
    [InlineData(ParticleAxes.World, 0, 1)]
    public void Velocities_pushes_and_limits_have_axes_of_their_own(ParticleAxes axes, float x, float y)
    {
        Action<ParticleMotion>[] ways =
        [
            m => (m.Y, m.VelocityAxes) = (1, axes),
            m => (m.ForceY, m.ForceAxes) = (2, axes),
            m => (m.ForceX, m.ForceY, m.LimitX, m.LimitY, m.LimitAxes) = (1000, 1000, 0, 1, axes),
        ];
        foreach (var way in ways)
        {
            var system = Create(e => (e.Speed, e.Lifetime) = (0, 10));
            way(system.Effect!.Motion);
            system.Owner.Rotation = Angles.FromEuler(0, 0, 90);
            system.Emit(1);
            RunFrames(60);
            Assert.InRange(Vector3.Distance(new Vector3(x, y, 0), system.Bounds.Center), 0, 0.05f);
        }
    }

    [Fact]
    public void What_was_inherited_at_birth_follows_its_curve_through_the_life()
    {
        var system = Create(e => (e.Speed, e.Lifetime, e.Space, e.EmitterVelocityMode, e.EmitterVelocity) =
            (0, 2, ParticleSpace.World, EmitterVelocityMode.Custom, new Vector3(4, 0, 0)));
        system.Effect!.Motion.Inherited = new MinMaxCurve(Curve.Straight(0, 1, 0.5f, 0));
        system.Emit(1);
        system.Effect.EmitterVelocity = default;
        RunFrames(90);
        Assert.Equal(2, system.Bounds.Center.X, 0.1f);
    }

    [Fact]
    public void A_fixed_share_of_inherited_velocity_is_slowed_like_the_own()
    {
        var system = Create(e => (e.Speed, e.Lifetime, e.Space) = (0, 10, ParticleSpace.World));
        (system.Effect!.Motion.Inherited, system.Effect.Motion.Drag, system.EmitterVelocity) = (0.5f, 2, new Vector3(4, 0, 0));
        system.Emit(1);
        RunFrames(180);
        Assert.Equal(1, system.Bounds.Center.X, 0.05f);
    }

    [Fact]
    public void A_repeated_life_never_goes_beyond_its_part()
    {
        var system = Create(e => (e.Speed, e.End, e.RepeatedLife) = (0, ParticleEnd.Repeat, new Vector2(0.2f, 0.4f)));
        system.Effect!.Motion.X = new MinMaxCurve(Curve.Steps((0, 0), (0.45f, 1)));
        system.Emit(1);
        RunFrames(120);
        Assert.Equal((1, 0), (system.ParticleCount, system.Bounds.Center.X));
    }

    static ParticleSystem Create(Action<ParticleEffect> set)
    {
        var system = new SceneObject("Effect").Add<ParticleSystem>();
        system.PlayOnEnable = false;
        var effect = DataAsset.Create<ParticleEffect>();
        effect.Size = 0.1f;
        set(effect);
        system.Effect = effect;
        return system;
    }
}
