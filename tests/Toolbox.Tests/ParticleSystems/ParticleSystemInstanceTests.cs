/*
 * Tests how ParticleSystemInstance rebuilds an authored hierarchy from systems that
 * ParticleService lends, and when it gives them back. AddSystem builds the authored objects,
 * Create turns them into a template for a new instance, and Play rents the systems that AllSystems
 * then lists. The constructor starts the service first, because instances and tests rent from the
 * same pool.
 */
using System.Numerics;
using Engine.Drawing;
using Foundation.ParticleSystems;

namespace Toolbox.Tests.ParticleSystems;

public class ParticleSystemInstanceTests : RuntimeTest
{
    readonly ParticleService m_service;

    public ParticleSystemInstanceTests()
    {
        DrawingModule.Connect();
        m_service = Start<ParticleService>();
    }

    [Fact]
    public void An_effect_is_rebuilt_from_lent_systems_as_it_was_authored()
    {
        var source = new SceneObject("Blast");
        var fire = AddSystem(source, "Fire", 5);
        fire.LocalPosition = new Vector3(1, 2, 3);
        AddSystem(fire, "Sparks", 7).SetActive(false);
        // An object without a particle system below the root gets no entry.
        new SceneObject("Nothing", source);
        AddSystem(source, "Smoke", 9).Add<SortingGroup>().SortingOrder = 4;

        var instance = Create(source);
        // The layer is set before Play, which passes it on to the rented systems.
        instance.Owner.Layer = 3;
        instance.Play();

        var systems = instance.AllSystems;
        // The limits identify the systems: parents come before their children, so Sparks (7)
        // precedes Smoke (9). The root has no effect, counted as 0, but takes a system as the
        // parent of the others.
        Assert.Equal([0, 5, 7, 9], systems.Select(s => s.System.Effect != null ? s.System.Effect.MaxParticles : 0));
        Assert.Equal(
            [instance.Owner, systems[0].Object, systems[1].Object, systems[0].Object], systems.Select(s => s.Object.Parent));
        Assert.Equal([true, true, false, true], systems.Select(s => s.Object.IsActive));
        Assert.All(systems, s => Assert.Equal(3, s.Object.Layer));
        Assert.Equal(new Vector3(1, 2, 3), systems[1].Object.LocalPosition);
        // Rented systems have a sorting group in any case, so it must be disabled where the
        // authored object had none.
        Assert.Equal([false, false, false, true], systems.Select(s => s.SortingGroup.Enabled));
        Assert.Equal(4, systems[3].SortingGroup.SortingOrder);
    }

    /// <summary>
    /// Particles are born at the delay and die 0.5 seconds later. The test looks 0.3 seconds after
    /// the delay, when all 3 are alive, and again at 0.7, when the system must be back in the pool.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.6f)] // longer than most effects last: nothing is to be seen yet, but it isn't over
    public void Systems_go_back_when_the_last_particle_is_gone(float delay)
    {
        var source = AddSystem(null, "Puff", 10);
        var effect = source.Get<ParticleSystem>()!.Effect!;
        (effect.Delay, effect.Duration, effect.Lifetime) = (delay, 0.1f, 0.5f);
        effect.Emission.Bursts.Add(new ParticleBurst { Count = 3 });
        var instance = Create(source);
        instance.Play();
        // A second Play right away must not double the burst, so 3 particles are expected below
        // and not 6.
        instance.Play();
        var system = instance.AllSystems[0];

        Play(delay + 0.3f);
        Assert.Equal(3, system.System.ParticleCount);
        Play(0.4f);
        Assert.Empty(instance.AllSystems);
        // The pool lends the very system that was just returned.
        Assert.Same(system, m_service.RentParticleSystem());
    }

    [Fact]
    public void A_hidden_or_destroyed_effect_gives_its_systems_back()
    {
        var source = AddSystem(null, "Rain", 10);
        // A loop does not end by itself, so hiding the object has to be what returns the system.
        source.Get<ParticleSystem>()!.Effect!.Loop = true;
        var instance = Create(source);
        instance.Play();
        RunFrames(5);
        Assert.Single(instance.AllSystems);
        instance.Owner.SetActive(false);
        RunFrames(2);
        Assert.Empty(instance.AllSystems);

        instance.Owner.SetActive(true);
        instance.Play();
        instance.Owner.Destroy();
        RunFrames(3);
        // The rented system had its object below the destroyed one. What the pool lends now must
        // have a living object.
        Assert.True(m_service.RentParticleSystem().Object != null);
    }

    /// <summary>
    /// The number destroyed is the smaller of the idle systems and those made beyond 32: of 10 and
    /// 8 it is 8, of 5 and 8 it is 5, and 20 made are within the capacity.
    /// </summary>
    [Theory]
    [InlineData(40, 10, 8)] // 32 stay
    [InlineData(40, 5, 5)]  // all that are idle
    [InlineData(20, 20, 0)]
    public void Only_idle_systems_beyond_the_first_capacity_are_destroyed(int made, int idle, int destroyed)
    {
        var systems = Enumerable.Range(0, made).Select(_ => m_service.RentParticleSystem()).ToList();
        foreach (var system in systems.Take(idle)) m_service.ReleaseParticleSystem(system);
        m_service.TruncatePool();
        RunFrames(1);
        // The systems returned first are destroyed first, so the missing objects are at the start
        // of the list.
        Assert.Equal(Enumerable.Range(0, made).Select(i => i >= destroyed), systems.Select(s => s.Object != null));
    }

    static SceneObject AddSystem(SceneObject? parent, string name, int maxParticles)
    {
        var o = new SceneObject(name, parent);
        var system = o.Add<ParticleSystem>();
        // The limit doubles as a mark by which a test can recognise the system after it was
        // rebuilt.
        system.Effect = new ParticleEffect { MaxParticles = maxParticles };
        return o;
    }

    static ParticleSystemInstance Create(SceneObject source)
    {
        var instance = new SceneObject("Effect").Add<ParticleSystemInstance>();
        instance.Template = new ParticleSystemTemplateAsset { RootTemplate = ParticleSystemTemplateAsset.BuildHierarchy(source) };
        return instance;
    }
}
