/*
 * Drives particle systems by frames or direct Emit calls and checks how many particles live, where
 * they are and what they cost in memory. Tests that need a system get it from Play, which builds
 * an effect, lets a lambda set it up and starts it. They then call RunFrames or Emit and read
 * ParticleCount or Bounds. The expected counts follow from rate, lifetime and number of frames, so
 * a change to the frame length in the base class shifts them.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Tests.Drawing;

public class ParticleTests : EngineTest
{
    public ParticleTests() => DrawingModule.Connect();

    [Fact]
    public void A_rate_fills_up_to_what_lives_at_once_and_stops_when_told()
    {
        var system = Play(e =>
        {
            (e.Loop, e.Lifetime) = (true, 0.5f);
            e.Emission.Rate = 60;
        });
        RunFrames(120);
        // 60 particles a second that live for 0.5 seconds level off at about 30; the range leaves
        // room for those that come or go at the edge of a frame.
        Assert.InRange(system.ParticleCount, 28, 31);

        system.Stop();
        // Stop without clear ends only the emission. Particles in flight live on, and the system
        // counts as playing until the last is gone, which the next 40 frames outlast.
        Assert.True(system.IsPlaying && !system.IsEmitting && system.IsAlive());
        RunFrames(40);
        Assert.False(system.IsPlaying || system.IsAlive());

        system.Play();
        RunFrames(10);
        system.Stop(clear: true);
        Assert.Equal(0, system.ParticleCount);
    }

    [Theory]
    [InlineData(0, 1, 0.1f, 5)]      // once, at the start
    [InlineData(0.05f, 3, 0.1f, 15)] // three cycles
    [InlineData(0.05f, 0, 0.2f, 25)] // as often as the second allows
    [InlineData(2, 1, 0.1f, 0)]      // later than the round lasts
    public void Bursts_come_when_due(float time, int cycles, float interval, int expected)
    {
        var system = Play(e =>
        {
            // Ten seconds outlast the 90 frames, so no particle dies and the count is the sum of
            // the bursts that came. With 0 cycles there is no limit: bursts at 0.05, 0.25, 0.45,
            // 0.65 and 0.85 give 25, and the next at 1.05 falls outside the second.
            e.Lifetime = 10;
            e.Emission.Bursts.Add(new ParticleBurst { Count = 5, Time = time, Cycles = cycles, Interval = interval });
        });
        RunFrames(90);
        Assert.Equal(expected, system.ParticleCount);
    }

    [Fact]
    public void A_loop_that_takes_no_time_sends_no_bursts()
    {
        var system = Play(e =>
        {
            (e.Loop, e.Duration) = (true, 0);
            e.Emission.Bursts.Add(new ParticleBurst());
        });
        RunFrames(2);
        Assert.Equal(0, system.ParticleCount);
    }

    [Fact]
    public void Particles_that_fly_already_take_on_trails()
    {
        var system = Play(_ => { });
        system.Emit(3);
        // The three particles were emitted without trails, so the next frames must cope with
        // particles older than the trail settings.
        system.OwnEffect().Trails = new ParticleTrails();
        RunFrames(2);
        Assert.Equal(3, system.ParticleCount);
    }

    [Fact]
    public void World_particles_stay_behind_and_local_ones_come_along()
    {
        foreach (var space in new[] { ParticleSpace.Local, ParticleSpace.World })
        {
            var system = Play(e => (e.Space, e.Speed) = (space, 0));
            system.Emit(1);
            Assert.Equal(0, system.Bounds.Center.X);
            // No frame runs between this move and the reading, so the bounds of local particles
            // must follow the owner at once. Speed 0 rules out any other movement.
            system.Owner.Position = new Vector3(7, 0, 0);
            Assert.Equal(space == ParticleSpace.Local ? 7 : 0, system.Bounds.Center.X, 1e-4f);
        }
    }

    [Fact]
    public void A_changed_own_effect_leaves_the_shared_one_alone()
    {
        var system = Play(e => e.Emission.Bursts.Add(new ParticleBurst { Count = 2 }));
        var shared = system.Effect!;
        // The own effect must be a copy down to the bursts in its list; a copy that shared the
        // list would change the count in the shared effect too.
        system.OwnEffect().Emission.Bursts[0].Count = 9;
        Assert.Equal(2, shared.Emission.Bursts[0].Count.Evaluate(0));
        Assert.Same(system.OwnEffect(), system.Effect);
    }

    [Theory]
    [InlineData(5, 5)]
    [InlineData(0, 0)]
    [InlineData(1000, 40)]
    public void Never_more_live_at_once_than_allowed(int allowed, int expected)
    {
        var system = Play(e => e.MaxParticles = allowed);
        system.Emit(40);
        Assert.Equal(expected, system.ParticleCount);
    }

    [Theory]
    [InlineData("3", 3, 3)]
    [InlineData("1 to 3", 1, 3)]
    [InlineData("straight 0 0, 1 8", 4, 4)]
    [InlineData("straight 0 0, 1 8 to straight 0 10, 1 10", 4, 10)]
    public void Varying_numbers_are_written_in_words(string text, float low, float high)
    {
        Assert.True(MinMaxCurve.TryRead(text, out var value));
        // The first argument is the place along the curve, the second picks between the low and
        // the high side. Halfway from 0 to 8 is 4, and the flat line at 10 stays 10.
        Assert.Equal(low, value.Evaluate(0.5f, 0), 1e-4f);
        Assert.Equal(high, value.Evaluate(0.5f, 1), 1e-4f);
    }

    [Fact]
    public void A_running_effect_allocates_nothing()
    {
        Play(e =>
        {
            (e.Loop, e.Lifetime, e.Trails) = (true, 0.5f, new ParticleTrails());
            e.Emission.Rate = 200;
            e.Noise = new ParticleNoise();
        });
        // Lets the count level off at about 100 (200 a second for 0.5 seconds), so that growth at
        // the start isn't measured.
        RunFrames(90);
        Assert.Equal(0, Allocations.Of(() => RunFrames(30)));
    }

    [Fact]
    public void An_attractor_takes_all_particles_home_in_time()
    {
        // Lifetimes spread up to 20 seconds, so the particles can't all vanish by age within these
        // few frames; the attractor has to take them.
        var system = Play(e => (e.Lifetime, e.Speed, e.Space) = (new MinMaxCurve(0.3f, 20), 3, ParticleSpace.World));
        system.Emit(50);
        RunFrames(12);
        var attractor = new SceneObject("Counter").Add<ParticleAttractor>();
        (attractor.Systems, attractor.Owner.Position) = ([system], new Vector3(5, 5, 0));

        RunFrames(28);
        Assert.InRange(system.ParticleCount, 1, 50);
        var home = system.Bounds;
        Assert.True(Vector3.Distance(home.Center, attractor.Owner.Position) < 0.5f && home.Size.Length() < 1.5f, $"{home}");
        RunFrames(4);
        Assert.Equal(0, system.ParticleCount);
    }

    static ParticleSystem Play(Action<ParticleEffect> set)
    {
        var system = new SceneObject("Effect").Add<ParticleSystem>();
        var effect = DataAsset.Create<ParticleEffect>();
        set(effect);
        system.Effect = effect;
        system.Play();
        return system;
    }
}
