/*
 * Lets ParticleEffectPlayer run for a number of frames or seconds and checks the particles it
 * holds. Create activates the player with its template already assigned, which starts the first
 * shot, so the tests call player.Play() only to play again. Play with a number lets that much time
 * pass. Particles live 10 seconds unless a test says otherwise, so their count usually equals the
 * number emitted so far.
 */
using System.Numerics;
using Engine.Maths;
using Foundation.ParticleEffects;

namespace Toolbox.Tests.ParticleEffects;

public class ParticleEffectPlayerTests : RuntimeTest
{
    /// <summary>
    /// Cycles of 0 repeat for as long as emission lasts. In 4.9 seconds an interval of 0.5 comes
    /// due 10 times, from 0 to 4.5. Halves round to the even number: 2.5 gives 2 and 10 * 2 = 20,
    /// while 3.5 gives 4 and 3 * 4 = 12. A shot excludes its end: bursts at 0, 0.25, 0.5 and 0.75
    /// make 16.
    /// </summary>
    [Theory]
    [InlineData(true, 1, 3, 0, 3)] // once, not once a round
    [InlineData(true, 0, 2.5f, 0.5f, 20)]
    [InlineData(true, 3, 3.5f, 0.5f, 12)]
    [InlineData(false, 0, 4, 0.25f, 16)]   // four times in a shot of one second
    [InlineData(false, 0, 1, 0.005f, 200)] // several within a frame
    public void Bursts_come_when_due(bool loops, int cycles, float count, float interval, int expected)
    {
        var player = Create(loops, e => e.Bursts.Add(new Burst { Count = count, Cycles = cycles, RepeatInterval = interval }));
        Play(4.9f);
        Assert.Equal(expected, player.ParticleCount);
    }

    [Fact]
    public void Playing_a_running_loop_again_does_not_repeat_its_opening_burst()
    {
        var player = Create(loops: true, e => e.Bursts.Add(new Burst { Count = 10 }));
        Play(0.5f);
        // The first ten particles are still alive, so a repeated opening burst would show as 20.
        player.Play();
        Play(0.5f);
        Assert.Equal(10, player.ParticleCount);
    }

    [Fact]
    public void Shots_overlap_and_each_keeps_its_place_and_its_changes()
    {
        // Without speed or radius particles keep the x they were born at, which tells the two
        // shots apart later.
        var player = Create(loops: false, e => e.RateOverTime = 20, t =>
        {
            t.StartProperties.StartSpeed = 0;
            t.Shape.CircleRadius = 0;
        });
        RunFrames(30);
        player.Owner.Position = new Vector3(50, 0, 0);
        // The first shot is still emitting here. The rest of its particles must appear at the old
        // place, without the multipliers of the second shot.
        player.Play(modifiers: new EffectModifiers(EmissionMultiplier: 2, ScaleMultiplier: 3, ImpactVelocity: new Vector2(0, 4)));
        RunFrames(120);

        var shots = player.GetParticles().ToArray().ToLookup(p => p.Position.X);
        // A shot lasts one second: 20 particles come from the first, and 20 * 2 = 40 from the
        // second. One more or less is accepted.
        Assert.Equal(20, shots[0].Count(), 1f);
        Assert.Equal(40, shots[50].Count(), 1f);
        Assert.All(shots[0], p => Assert.Equal((1, 0), (p.StartScale, p.Velocity.Y)));
        Assert.All(shots[50], p => Assert.Equal((3, 4), (p.StartScale, p.Velocity.Y)));
        // Emission has ended by now, but the player counts as playing while particles are alive.
        Assert.True(player.IsPlaying);
    }

    [Fact]
    public void A_repeated_burst_outlives_a_moment_without_room()
    {
        // Ten particles fill the player, so the bursts at 0.2 and 0.4 find no room. The first ten
        // die at 0.5, which leaves none at 0.55, and the burst at 0.6 fills it again. A burst that
        // found no room must not end the series.
        var player = Create(loops: false, e => e.Bursts.Add(new Burst { Count = 10, Cycles = 0, RepeatInterval = 0.2f }), t =>
        {
            (t.MaxParticles, t.Duration) = (10, 3);
            t.StartProperties.StartLifetime = 0.5f;
        });
        Play(0.45f);
        Assert.Equal(10, player.ParticleCount);
        Play(0.1f);
        Assert.Equal(0, player.ParticleCount);
        Play(0.1f);
        Assert.Equal(10, player.ParticleCount);
    }

    [Fact]
    public void A_player_can_be_paused_held_back_stopped_and_begun_anew_at_any_time()
    {
        var player = Create(loops: true, e => e.RateOverTime = 60_000, t => t.MaxParticles = 5000);
        // 60,000 particles a second reach the limit of 5000 within these ten frames.
        RunFrames(10);
        Assert.Equal(5000, player.ParticleCount);
        player.Pause();
        var before = player.GetParticles()[0];
        RunFrames(10);
        Assert.Equal(before.Position, player.GetParticles()[0].Position);

        // Scheduled jobs complete before their memory is reused.
        player.Resume();
        player.ScheduleJobs(0.01f);
        player.Pause();
        player.ResetSimulation();
        // The reset removes the particles and lifts the pause, but the player goes on playing.
        Assert.Equal((0, true, false), (player.ParticleCount, player.IsPlaying, player.IsPaused));

        RunFrames(10);
        player.SetEmissionEnabled(false);
        // This outlasts the lifetime of 10 seconds, so the particles are gone. A loop still counts
        // as playing without them.
        Play(10.1f);
        Assert.Equal((0, true), (player.ParticleCount, player.IsPlaying));
        player.Owner.SetActive(false);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Particles_live_their_lives_as_authored()
    {
        var player = Create(loops: false, e => e.Bursts.Add(new Burst { Count = 100 }), t =>
        {
            // Double speed makes half a second count as one. In that time x becomes 3 * 1 = 3,
            // gravity moves y by -10 * 1 / 2 = -5, and the lifetime falls from 10 to 9.
            t.SimulationSpeed = 2;
            t.StartProperties.StartSpeed = 0;
            t.StartProperties.Gravity = 10;
            t.OverLifetime.AngularVelocity = new MinMaxCurve(-90, 90);
            t.VelocityOverLifetime = new VelocityOverLifetimeSettings { LinearX = 3 };
            t.Shape.CircleRadius = 0;
        });
        Play(0.5f);
        foreach (var particle in player.GetParticles())
        {
            Assert.Equal(3, particle.Position.X, 0.01f);
            Assert.Equal(-5, particle.Position.Y, 0.2f);
            Assert.Equal(9, particle.RemainingLifetime, 0.01f);
            Assert.InRange(particle.Rotation, -90.01f, 90.01f);
        }

        // The range alone would also hold if the particles shared one angular velocity, so their
        // rotations have to differ too.
        Assert.True(player.GetParticles().ToArray().Select(p => p.Rotation).Distinct().Count() > 90);
    }

    [Fact]
    public void A_running_effect_allocates_nothing()
    {
        Create(loops: true, e => e.RateOverTime = 1000, t =>
        {
            t.Noise = new ParticleNoiseSettings { OctaveCount = 2 };
            t.StartProperties.StartLifetime = 0.3f;
        });
        // What is allocated while the effect starts up is not measured. The next 30 frames must do
        // without any.
        RunFrames(60);
        Assert.Equal(0, Allocations.Of(() => RunFrames(30)));
    }

    static ParticleEffectPlayer Create(bool loops, Action<EmissionSettings> emission, Action<ParticleEffectTemplate>? more = null)
    {
        var template = new ParticleEffectTemplate { Looping = loops, MaxParticles = 1000 };
        template.StartProperties.StartLifetime = 10;
        template.Emission.RateOverTime = 0;
        emission(template.Emission);
        more?.Invoke(template);
        var o = new SceneObject("Effect");
        // The player must not wake before it has its template, since activation is what starts it.
        o.SetActive(false);
        var player = o.Add<ParticleEffectPlayer>();
        player.EffectTemplate = template;
        o.SetActive(true);
        return player;
    }
}
