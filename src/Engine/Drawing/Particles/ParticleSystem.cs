using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Plays a <see cref="ParticleEffect"/> at its object. Child systems play with it by default.</summary>
public sealed partial class ParticleSystem : Renderer, IQuadDrawable
{
    ParticleEffect? m_effect;
    bool m_ownsEffect;

    /// <summary>Shared with others; change the one that <see cref="OwnEffect"/> gives.</summary>
    [Authored]
    public ParticleEffect? Effect
    {
        get => m_effect;
        set
        {
            m_effect = value;
            m_ownsEffect = false;
        }
    }

    /// <summary>Multiplied with the colours of all particles, those that already fly included.</summary>
    [Authored] public Color Tint { get; set; } = Color.White;

    [Authored] public bool PlayOnEnable { get; set; } = true;

    [Authored] public List<ParticleSubEffect> SubEffects { get; set; } = [];

    /// <summary>What particles move along with if their effect's space is that of another object.</summary>
    [Authored] public SceneObject? Anchor { get; set; }

    /// <summary>
    /// Gives a mesh or picture shape its mesh or sprite: particles are born on it where it stands, and as a skin bends it.
    /// </summary>
    [Authored] public Renderer? ShapeSource { get; set; }

    /// <summary>What particles inherit, whatever the effect's <see cref="EmitterVelocityMode"/>.</summary>
    public Vector3? EmitterVelocity { get; set; }

    /// <summary>The last particle is gone and no more will come.</summary>
    public event Action? Finished;

    /// <summary>Between <see cref="Play"/> and the end of the last particle.</summary>
    public bool IsPlaying { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>New particles are still to come.</summary>
    public bool IsEmitting => IsPlaying && !m_hasStopped;

    public int ParticleCount => m_count;

    /// <summary>Another component calls <see cref="DrawFlat"/>. The system itself draws only trails and bodies.</summary>
    public bool IsBatched { get; set; }

    protected override bool KeepsBounds => false;

    /// <summary>An effect that belongs to this system alone.</summary>
    public ParticleEffect OwnEffect()
    {
        if (m_ownsEffect) return m_effect!;
        m_effect = m_effect != null ? m_effect.Copy() : new ParticleEffect();
        m_ownsEffect = true;
        return m_effect;
    }

    public override void OnEnable()
    {
        SortedDrawables.Add(this);
        ParticleLoop.Add(this);
        if (m_effect != null) m_effect.Shape.Prepare(ShapeSource);
        if (PlayOnEnable) PlayAlone();
    }

    public override void OnDisable()
    {
        SortedDrawables.Remove(this);
        ParticleLoop.Remove(this);
        StopAlone(clear: true);
    }

    /// <summary>Begins, or goes on after a pause. Does nothing while new particles are still to come.</summary>
    public void Play(bool withChildren = true) => ForEachSystem(withChildren, static s => s.PlayAlone());

    /// <summary>Ends the emission. Living particles finish their lives unless they are cleared.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        if (clear) ForEachSystem(withChildren, static s => s.StopAlone(clear: true));
        else ForEachSystem(withChildren, static s => s.StopAlone(clear: false));
    }

    public void Pause(bool withChildren = true) => ForEachSystem(withChildren, static s => s.IsPaused = s.IsPlaying);

    /// <summary>Removes all particles. The emission goes on.</summary>
    public void Clear(bool withChildren = true) => ForEachSystem(withChildren, static s => s.m_count = s.m_oldest = 0);

    /// <summary>Something moves or is still to come.</summary>
    public bool IsAlive(bool withChildren = true) => IsAlive(Owner, this, withChildren);

    /// <summary>Sends particles at once, whether the system plays or not.</summary>
    public void Emit(int count)
    {
        if (m_effect == null) return;
        for (int i = 0; i < count; i++) Spawn(m_effect, Owner.LocalToWorld, 0, i / (float)count);
        Awaken();
    }

    /// <summary>Sends particles from a point in the world.</summary>
    /// <param name="color">In place of the effect's own.</param>
    /// <param name="seed">Gives the same particles each time; 0 for others.</param>
    public void EmitAt(Vector3 point, int count, Color? color = null, int seed = 0)
    {
        var random = m_random;
        if (seed != 0) m_random = new Rng((ulong)seed);
        SpawnAt(point, count, color, parent: 0);
        m_random = random;
    }

    /// <summary>Lets time go by at once.</summary>
    public void Simulate(float seconds, bool withChildren = true)
    {
        const float Step = 1f / 30;
        for (float left = seconds; left > 0 && m_effect != null; left -= Step) Advance(MathF.Min(left, Step));
        if (!withChildren) return;
        foreach (var child in Owner.Children)
        {
            foreach (var system in child.GetAllBelow<ParticleSystem>()) system.Simulate(seconds, withChildren: false);
        }
    }

    public override float DistanceTo(Camera camera) =>
        camera.DistanceOf(Owner.Position) + (m_effect != null ? m_effect.Look.SortingFudge : 0);

    protected override Bounds Measure()
    {
        var bounds = Bounds.Empty;
        for (int i = 0; i < m_count; i++)
            bounds = bounds.Union(Bounds.Around(m_particles[i].Position, m_particles[i].Size));
        if (bounds.IsEmpty) return default;
        var place = PlaceOfSpace(out _);
        return place == Owner.LocalToWorld ? bounds : bounds.Transform(place).Transform(Owner.WorldToLocal);
    }

    void SpawnAt(Vector3 point, int count, Color? color, int parent)
    {
        if (m_effect == null) return;
        var place = Owner.LocalToWorld;
        place.Translation = point;
        for (int i = 0; i < count; i++) Spawn(m_effect, place, 0, i / (float)count, color, parent);
        Awaken();
    }

    static bool IsAlive(SceneObject o, ParticleSystem? system, bool withChildren)
    {
        if (system != null && (system.m_count > 0 || system.IsEmitting)) return true;
        if (!withChildren) return false;
        foreach (var child in o.Children)
        {
            if (child.IsActive && IsAlive(child, child.Get<ParticleSystem>(), true)) return true;
        }

        return false;
    }

    void ForEachSystem(bool withChildren, Action<ParticleSystem> what)
    {
        what(this);
        if (withChildren) ForEachBelow(Owner, what);
    }

    static void ForEachBelow(SceneObject o, Action<ParticleSystem> what)
    {
        foreach (var child in o.Children)
        {
            var system = child.Get<ParticleSystem>();
            if (system != null) what(system);
            ForEachBelow(child, what);
        }
    }
}

/// <summary>When a particle triggers a sub-effect.</summary>
public enum ParticleMoment
{
    Birth,

    /// <summary>At the other system's rate, as long as the particle lives.</summary>
    Life,

    Death,

    /// <summary>When it hits a collider.</summary>
    Collision,
}

/// <summary>A sub-emitter: an effect that particles trigger at their position.</summary>
public sealed class ParticleSubEffect
{
    [Authored] public ParticleMoment Moment { get; set; } = ParticleMoment.Death;

    /// <summary>At birth and death it sends its first burst.</summary>
    [Authored] public ParticleSystem System { get; set; } = null!;

    /// <summary>The others take the particle's colour.</summary>
    [Authored] public bool InheritsColor { get; set; }
}
