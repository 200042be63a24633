using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>
/// Plays a <see cref="ParticleEffect"/> at its object. Child systems play with it by default. A <see cref="ParticleEmitter"/>
/// gives birth to the particles, a <see cref="ParticleStep"/> moves them, and a <see cref="ParticleView"/> shows them.
/// </summary>
public sealed class ParticleSystem : Renderer, IQuadDrawable
{
    /// <summary>Bounds the work of the frame in which a system is seen again.</summary>
    const float MostCatchUpSeconds = 10;

    readonly ParticleBuffer m_particles = new();
    readonly ParticleEmitter m_emitter;
    ParticleBodies? m_bodies;
    ParticleEffect? m_effect;
    bool m_ownsEffect;
    bool m_hasStopped;
    int m_lastFrameInView;
    float m_missedSeconds;

    public ParticleSystem() => m_emitter = new ParticleEmitter(this, m_particles);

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

    /// <summary>What particles move along with if their effect's space is that of another object.</summary>
    [Authored] public SceneObject? Anchor { get; set; }

    /// <summary>
    /// Gives a mesh or picture shape its mesh or sprite: particles are born on it where it stands.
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

    public int ParticleCount => m_particles.Count;

    /// <summary>Another component calls <see cref="DrawFlat"/>. The system itself draws only trails and bodies.</summary>
    public bool IsBatched { get; set; }

    protected override bool KeepsBounds => false;

    /// <summary>A canvas shows it, wherever the cameras look.</summary>
    internal bool IsOnCanvas { get; set; }

    /// <summary>Of the particles, while there is an effect.</summary>
    internal ParticleCoordinates Coordinates => new(Owner, Anchor, m_effect!);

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
    public void Clear(bool withChildren = true) => ForEachSystem(withChildren, static s => s.m_particles.Clear());

    /// <summary>Something moves or is still to come.</summary>
    public bool IsAlive(bool withChildren = true) => IsAlive(Owner, this, withChildren);

    /// <summary>Sends particles at once, whether the system plays or not.</summary>
    public void Emit(int count)
    {
        if (m_effect == null) return;
        m_emitter.Emit(m_effect, Owner.LocalToWorld, count);
        Awaken();
    }

    /// <summary>Sends particles from a point in the world.</summary>
    /// <param name="color">In place of the effect's own.</param>
    /// <param name="seed">Gives the same particles each time; 0 for others.</param>
    public void EmitAt(Vector3 point, int count, Color? color = null, int seed = 0)
    {
        if (m_effect == null) return;
        var place = Owner.LocalToWorld;
        place.Translation = point;
        if (seed != 0) m_emitter.EmitSeeded(m_effect, place, count, color, seed);
        else m_emitter.Emit(m_effect, place, count, color);
        Awaken();
    }

    /// <summary>Lets time go by at once.</summary>
    public void Simulate(float seconds)
    {
        const float Step = 1f / 30;
        for (float left = seconds; left > 0 && m_effect != null; left -= Step) Advance(MathF.Min(left, Step));
    }

    public override float DistanceTo(Camera camera) =>
        camera.DistanceOf(Owner.Position) + (m_effect != null ? m_effect.Look.SortingFudge : 0);

    /// <summary>Draws the particles that aren't meshes, in one call with others of their kind drawn just before.</summary>
    /// <returns>How many there were, up to <paramref name="max"/>.</returns>
    public int DrawFlat(in DrawContext context, int max)
    {
        int count = Math.Min(m_particles.Count, max);
        if (count == 0 || m_effect == null || m_effect.Look.Mode is ParticleMode.Mesh or ParticleMode.Hidden) return 0;
        var look = m_effect.Look;
        BeginQuads(context, look.Texture);
        var extras = Span<QuadExtras>.Empty;
        bool hasExtras = context.Quads.TakesExtras;
        var quads = hasExtras ? context.Quads.Add(count, out extras) : context.Quads.Add(count);
        var axes = ViewAxes.Of(context.Camera.Owner, look.AllowRoll && look.Mode != ParticleMode.Upright);
        var view = new ParticleView(this, m_emitter.Time, axes, context.Camera);
        m_particles.Sort(look.Order, context.Camera, view.ToWorld);
        for (int i = 0; i < count; i++)
        {
            ref readonly var particle = ref m_particles[m_particles.InOrder(i, look.Order)];
            quads[i] = particle.IsGone ? default : view.QuadOf(particle);
            if (hasExtras) extras[i] = view.ExtrasOf(particle);
        }

        return count;
    }

    /// <summary>
    /// Gives the particles that aren't meshes as quads in the world that face the same way as a canvas. Their colours aren't
    /// premultiplied.
    /// </summary>
    /// <returns>How many there are.</returns>
    internal int FillForCanvas(Span<Quad> quads, SceneObject canvas, out Texture texture, out float additive)
    {
        (texture, additive) = (ParticleLook.Dot, 0);
        if (m_effect == null || m_effect.Look.Mode is ParticleMode.Mesh or ParticleMode.Hidden) return 0;
        var look = m_effect.Look;
        (texture, additive) = (look.Texture, look.Additive);
        var view = new ParticleView(this, m_emitter.Time, ViewAxes.Of(canvas, allowRoll: true));
        var order = look.Order >= ParticleOrder.FarthestFirst ? ParticleOrder.OldestFirst : look.Order;
        int count = 0;
        for (int i = 0; i < m_particles.Count; i++)
        {
            ref readonly var particle = ref m_particles[m_particles.InOrder(i, order)];
            if (!particle.IsGone) quads[count++] = view.QuadOf(particle);
        }

        return count;
    }

    /// <summary>Adds the lights that the particles emit.</summary>
    internal void Shine(ref PointLights lamps)
    {
        if (m_effect == null || m_effect.Lights is not { } lights) return;
        var view = new ParticleView(this, m_emitter.Time);
        foreach (ref readonly var particle in m_particles.All) lights.Shine(particle, view, ref lamps);
    }

    /// <summary>Once a frame.</summary>
    internal void Advance()
    {
        if (!IsPlaying || IsPaused || m_effect == null) return;
        float seconds = m_effect.UnscaledTime ? Time.UnscaledDelta : Time.Delta;
        if (!WaitsUnseen(m_effect, seconds)) Advance(seconds);
    }

    /// <summary>Takes particles that live in the world along with a move of all that surrounds them.</summary>
    internal void Carry(in Matrix4x4 move)
    {
        if (m_effect == null || m_effect.Space != ParticleSpace.World) return;
        m_emitter.Carry(move);
        foreach (ref var particle in m_particles.All) particle.Position = Vector3.Transform(particle.Position, move);
    }

    /// <summary>
    /// Call every frame: pulls each particle towards a world point, which it reaches at the end of its life. That is at most the
    /// given seconds away; longer-lived particles age faster.
    /// </summary>
    internal void PullTo(Vector3 point, float mostSeconds)
    {
        if (m_effect == null || m_particles.Count == 0 || IsPaused) return;
        float seconds = (m_effect.UnscaledTime ? Time.UnscaledDelta : Time.Delta) * m_effect.TimeFactor;
        if (seconds <= 0) return;
        var target = Vector3.Transform(point, Coordinates.FromWorld);
        foreach (ref var particle in m_particles.All)
        {
            if (particle.IsGone) continue;
            float left = particle.Lifetime - particle.Age;
            if (left > mostSeconds)
            {
                float haste = MathF.Max(mostSeconds, seconds) / left;
                (particle.Age, particle.Lifetime, left) = (particle.Age * haste, particle.Lifetime * haste, left * haste);
            }

            float share = MathF.Min(seconds / left, 1);
            particle.Position = Vector3.Lerp(particle.Position, target, share);
            particle.Velocity *= 1 - share;
        }
    }

    protected override Bounds Measure()
    {
        var bounds = Bounds.Empty;
        foreach (ref readonly var particle in m_particles.All)
            bounds = bounds.Union(Bounds.Around(particle.Position, particle.Size));
        if (bounds.IsEmpty) return default;
        var place = Coordinates.ToWorld;
        return place == Owner.LocalToWorld ? bounds : bounds.Transform(place).Transform(Owner.WorldToLocal);
    }

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (m_effect == null) return;
        if (IsCulled(m_effect) && context.Sees(Bounds.Union(Owner.Position))) m_lastFrameInView = CameraLoop.Frame;
        if (m_particles.Count == 0) return;
        MarkSeen();
        var look = m_effect.Look;
        if (m_effect.Trails != null)
        {
            context.Quads.Flush();
            var view = new ParticleView(this, m_emitter.Time);
            var eye = context.Camera.Owner.Position;
            new ParticleRibbons(m_particles, m_effect.Trails, view, Tint, eye).Draw(Owner.Position);
        }

        if (look.Mode == ParticleMode.Mesh)
        {
            var view = new ParticleView(this, m_emitter.Time, ViewAxes.Of(context.Camera.Owner, look.AllowRoll));
            m_bodies ??= new ParticleBodies(this, m_particles);
            m_bodies.Draw(context, view, look);
        }
        else if (!IsBatched) DrawFlat(context, m_particles.Count);
    }

    void PlayAlone()
    {
        if (!Owner.IsActive || m_effect == null) return;
        if (IsPaused)
        {
            IsPaused = false;
            return;
        }

        if (IsEmitting) return;
        IsPlaying = true;
        m_hasStopped = false;
        (m_lastFrameInView, m_missedSeconds) = (CameraLoop.Frame, 0);
        bool isPrewarmed = m_effect.Prewarm && m_effect.Loop;
        m_emitter.Begin(m_effect, isPrewarmed);
        if (isPrewarmed) Simulate(m_effect.Duration);
    }

    void StopAlone(bool clear)
    {
        m_hasStopped = true;
        if (!clear) return;
        m_particles.Clear();
        IsPlaying = IsPaused = false;
    }

    /// <summary>Starts simulating particles that were emitted while the system wasn't playing.</summary>
    void Awaken()
    {
        if (IsPlaying) return;
        IsPlaying = m_hasStopped = true;
    }

    void Advance(float seconds)
    {
        var effect = m_effect!;
        seconds *= effect.TimeFactor;
        if (seconds <= 0) return;
        m_emitter.MeasureVelocity(seconds);
        if (m_particles.Count > 0) new ParticleStep(this, effect, m_emitter, seconds).Run(m_particles);
        if (!m_hasStopped && !m_emitter.EmitDuring(effect, seconds)) m_hasStopped = true;
        m_emitter.Follow();
        if (IsPlaying && m_hasStopped && m_particles.Count == 0) Finish(effect);
    }

    void Finish(ParticleEffect effect)
    {
        IsPlaying = false;
        Listeners.Notify(Finished);
        if (effect.StopAction == ParticleStopAction.None || IsAlive()) return;
        if (effect.StopAction == ParticleStopAction.Destroy) Owner.Destroy();
        else Owner.SetActive(false);
    }

    /// <summary>The system stands still while no camera sees it.</summary>
    static bool IsCulled(ParticleEffect effect) =>
        effect.Culling != ParticleCulling.AlwaysSimulate && (effect.Culling != ParticleCulling.Automatic || effect.Loop);

    /// <summary>Makes up for the time that was missed, if the system is seen again.</summary>
    bool WaitsUnseen(ParticleEffect effect, float seconds)
    {
        if (!IsCulled(effect) || IsOnCanvas) return false;
        if (CameraLoop.Frame - m_lastFrameInView > 1)
        {
            if (effect.Culling == ParticleCulling.PauseAndCatchUp) m_missedSeconds += seconds;
            m_emitter.Follow();
            return true;
        }

        float missed = MathF.Min(m_missedSeconds, MostCatchUpSeconds);
        m_missedSeconds = 0;
        Simulate(missed);
        return !IsPlaying;
    }

    static bool IsAlive(SceneObject o, ParticleSystem? system, bool withChildren)
    {
        if (system != null && (system.m_particles.Count > 0 || system.IsEmitting)) return true;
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
