/*
 * Turns each play into a session that spawns particles into the job's fixed array, and shows the
 * quads the job holds for them. In a frame, ScheduleJobs drops the dead, lets the sessions emit
 * and starts the job; CompleteJobs has to follow before the particles or quads are touched again.
 * The job and the hold on the template begin together in PlayAlone and end together in StopAlone.
 * Only the first ParticleCount entries of the job's arrays count. Particles live in world space,
 * so they don't follow the player once born.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>
/// Plays a 2D effect of up to thousands of particles, simulated on all cores. Each <see cref="Play"/> of an effect that doesn't
/// loop fires a further shot, whether or not earlier ones are over. For all else there is <see cref="ParticleSystem"/>.
/// </summary>
public sealed class ParticleEffectPlayer : Renderer, IQuadDrawable
{
    /// <summary>
    /// Serves twice: at or below it a particle counts as dead, and StartLifetime is never set
    /// lower, which keeps it above zero.
    /// </summary>
    const float ShortestLifetime = 0.00001f;

    readonly List<EffectSession> m_sessions = [];
    ParticleEffectTemplate? m_effectTemplate;
    UpdateParticlesJob? m_job;
    float m_time;

    /// <summary>Another effect ends the one that plays.</summary>
    [Authored]
    public ParticleEffectTemplate? EffectTemplate
    {
        get => m_effectTemplate;
        set
        {
            // Has to come before the assignment, because StopAlone releases whatever template the
            // field holds, and that must be the one retained.
            StopAlone();
            m_effectTemplate = value;
        }
    }

    /// <summary>While it is off, living particles finish their lives, and shots wait with the rest of theirs.</summary>
    public bool EmissionEnabled { get; set; } = true;

    /// <summary>
    /// Set by a play and cleared by Clear alone, so it stays true after the last particle of a shot
    /// has died.
    /// </summary>
    public bool IsPlaying { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>
    /// Changes in ScheduleJobs and Clear. Particles that die during a frame still count until the
    /// next ScheduleJobs.
    /// </summary>
    public int ParticleCount { get; private set; }

    protected override bool KeepsBounds => false;

    public override void OnEnable()
    {
        SortedDrawables.Add(this);
        ParticleEffectManager.RegisterPlayer(this);
        // Without a template there is nothing to play, and PlayAlone would log a warning.
        if (m_effectTemplate != null) PlayAlone(default);
    }

    public override void OnDisable()
    {
        SortedDrawables.Remove(this);
        ParticleEffectManager.UnregisterPlayer(this);
        StopAlone();
    }

    /// <summary>
    /// Goes through the setter to release the template. If OnDisable has stopped the player
    /// already, the job is null and nothing is released twice.
    /// </summary>
    public override void OnDestroy() => EffectTemplate = null;

    /// <param name="includeChildren">All players below the object play, too.</param>
    /// <param name="modifiers">For this shot alone; effects that loop have none.</param>
    public void Play(bool includeChildren = true, EffectModifiers modifiers = default) =>
        ForEachPlayer(includeChildren, modifiers, static (p, m) => p.PlayAlone(m));

    /// <summary>All particles disappear at once.</summary>
    public void Stop(bool includeChildren = true) => ForEachPlayer(includeChildren, 0, static (p, _) => p.StopAlone());

    public void Pause(bool includeChildren = true) =>
        ForEachPlayer(includeChildren, true, static (p, isPaused) => p.IsPaused = isPaused);

    public void Resume(bool includeChildren = true) =>
        ForEachPlayer(includeChildren, false, static (p, isPaused) => p.IsPaused = isPaused);

    public void SetEmissionEnabled(bool isEnabled, bool includeChildren = true) =>
        ForEachPlayer(includeChildren, isEnabled, static (p, isEnabled) => p.EmissionEnabled = isEnabled);

    /// <summary>Begins anew, with nothing but a fresh shot.</summary>
    public void ResetSimulation()
    {
        // Unlike StopAlone this keeps the job and the retained template, so the arrays are used
        // again. With no session left, PlayAlone adds a new one even if the effect loops.
        Clear();
        PlayAlone(default);
    }

    /// <summary>The particles alive, to be read or changed until the end of the call.</summary>
    public Span<Particle> GetParticles()
    {
        // The job may still be at work on these particles, so it has to end before they are handed
        // out.
        CompleteJobs();
        return m_job != null ? m_job.Particles.AsSpan(0, ParticleCount) : [];
    }

    public override float DistanceTo(Camera camera) => camera.DistanceOf(Owner.Position);

    /// <summary>Begins the work of a frame, which may go on while others begin theirs.</summary>
    internal void ScheduleJobs(float seconds)
    {
        if (!IsPlaying || IsPaused || m_job == null) return;
        // Changes the array on the calling thread, so the job of the frame before must be
        // complete. Removing first also frees places for Emit.
        RemoveDead(m_job.Particles);
        if (EmissionEnabled) Emit(m_job.Particles, seconds);
        m_time += seconds;
        // Only the fraction is passed on: 2.5 seconds at a duration of 2 are 1.25 rounds, so the
        // job gets 0.25. A duration of 0 gives 0 instead of a division by zero.
        float rounds = m_effectTemplate!.Duration > 0 ? m_time / m_effectTemplate.Duration : 0;
        if (ParticleCount > 0) m_job.Schedule(ParticleCount, seconds, rounds - MathF.Floor(rounds), Owner.LocalToWorld);
    }

    internal void CompleteJobs() => m_job?.Complete();

    void ISortedDrawable.Draw(in DrawContext context)
    {
        if (ParticleCount == 0 || m_job == null || m_effectTemplate == null) return;
        bool isDrawn = false;
        // The template's materials are used only if the player has none of its own. If that leaves
        // nothing to draw with, the quads are drawn once below with a null material.
        foreach (var material in Material == null ? m_effectTemplate.MaterialInstances : [])
        {
            if (material == null) continue;
            DrawWith(context, material, m_effectTemplate);
            isDrawn = true;
        }

        if (!isDrawn) DrawWith(context, null, m_effectTemplate);
    }

    protected override Bounds Measure()
    {
        // Encloses the particles at their size at birth, in world space, and then turns the result
        // into the owner's space. Without particles the result is the default, not the empty
        // bounds.
        var bounds = Bounds.Empty;
        foreach (ref readonly var particle in GetParticles())
            bounds = bounds.Union(
                Bounds.Around(new Vector3(particle.Position, Owner.Position.Z), new Vector3(particle.StartScale)));
        return bounds.IsEmpty ? default : bounds.Transform(Owner.WorldToLocal);
    }

    void DrawWith(in DrawContext context, Material? material, ParticleEffectTemplate template)
    {
        BeginQuads(context, template.SpriteTexture, material);
        var (baked, job) = (template.BlittableData, m_job!);
        var quads = job.Quads.AsSpan(0, ParticleCount);
        // Extras are written only if the template asks for them and the target takes them;
        // otherwise the plain quads do.
        if (!baked.UseRichVertexLayout || !context.Quads.TakesExtras)
        {
            quads.CopyTo(context.Quads.Add(ParticleCount));
            return;
        }

        quads.CopyTo(context.Quads.Add(ParticleCount, out var extras));
        for (int i = 0; i < extras.Length; i++) extras[i] = ExtrasOf(job.Particles[i], baked);
    }

    void PlayAlone(in EffectModifiers modifiers)
    {
        if (!IsActiveAndEnabled) return;
        if (m_effectTemplate == null)
        {
            Log.Warning("Cannot play particle effect: no template assigned", this);
            return;
        }

        if (m_job == null)
        {
            // BlittableData and MaterialInstances throw until the template is retained. The null
            // check on the job makes it one Retain per player, however many shots follow.
            m_effectTemplate.Retain();
            m_job = new UpdateParticlesJob(m_effectTemplate);
        }

        IsPlaying = true;
        // A looping effect has one session at most: playing it again restarts the round, and
        // living particles stay.
        if (m_effectTemplate.Looping && m_sessions.Count > 0)
        {
            m_time = 0;
            CollectionsMarshal.AsSpan(m_sessions)[0].RestartRound();
            return;
        }

        m_sessions.Add(new EffectSession(m_effectTemplate, Owner.LocalToWorld, m_effectTemplate.Looping ? default : modifiers));
    }

    void StopAlone()
    {
        // Clear waits for the job, so the template's shared data isn't released while the job
        // runs.
        Clear();
        if (m_job != null) m_effectTemplate!.Release();
        m_job = null;
    }

    void Clear()
    {
        CompleteJobs();
        m_sessions.Clear();
        (ParticleCount, m_time) = (0, 0);
        IsPlaying = IsPaused = false;
    }

    void RemoveDead(Particle[] particles)
    {
        // The last particle fills the gap, which changes the order but moves just one. Running
        // backwards, that particle has been checked already: with 3 alive and number 1 dead,
        // number 2 takes its place and 2 remain.
        for (int i = ParticleCount - 1; i >= 0; i--)
        {
            if (particles[i].RemainingLifetime <= ShortestLifetime) particles[i] = particles[--ParticleCount];
        }
    }

    void Emit(Particle[] particles, float seconds)
    {
        // Goes through references, so that changes reach the sessions in the list. The list must
        // not grow or shrink meanwhile, hence the removal after the loop.
        foreach (ref var session in CollectionsMarshal.AsSpan(m_sessions))
        {
            // A looping session follows the player, while a shot keeps emitting from where it was
            // fired.
            if (m_effectTemplate!.Looping) session.SpawnTransform = Owner.LocalToWorld;
            // Read before Advance, so new particles take their start values from the time at which
            // the frame began.
            float time = session.NormalizedTime;
            // Capped by the free places: with 60 of 64 taken and 10 due, 4 are born.
            int count = Math.Min(session.Advance(seconds, ParticleCount == particles.Length), particles.Length - ParticleCount);
            for (; count > 0; count--) particles[ParticleCount++] = CreateParticle(m_effectTemplate, session, time);
        }

        m_sessions.RemoveAll(static s => s.IsOver);
    }

    static Particle CreateParticle(ParticleEffectTemplate template, in EffectSession session, float time)
    {
        var random = Rng.Shared;
        var start = template.BlittableData;
        var modifiers = session.Modifiers;
        var (position, direction) = template.Shape.Pick(random);
        // Every property draws its own random number, so a fast particle needn't be a large one. A
        // multiplier that is null counts as 1.
        var velocity = direction * start.StartSpeed.Evaluate(time, random.Value) * (modifiers.SpeedMultiplier ?? 1);
        float lifetime = start.StartLifetime.Evaluate(time, random.Value) * (modifiers.LifetimeMultiplier ?? 1);
        return new Particle
        {
            Position = Vector2.Transform(position, session.SpawnTransform),
            Velocity = Vector2.TransformNormal(velocity, session.SpawnTransform) + modifiers.ImpactVelocity,
            Rotation = start.StartRotation.Evaluate(time, random.Value),
            StartScale = start.StartSize.Evaluate(time, random.Value) * (modifiers.ScaleMultiplier ?? 1),
            StartColor = start.StartColor.Evaluate(time, random.Value),
            StartLifetime = MathF.Max(lifetime, ShortestLifetime),
            RemainingLifetime = lifetime,
            SpriteIndex = random.Below(start.SpriteCount),
            Rand = random.Value,
        };
    }

    static QuadExtras ExtrasOf(in Particle particle, ParticleEffectTemplateBlittable baked) => new(
        baked.CustomData1.Evaluate(particle.Age, particle.Rand), baked.CustomData2.Evaluate(particle.Age, particle.Rand),
        new Vector4(particle.Velocity, 0, particle.Age));

    void ForEachPlayer<T>(bool includeChildren, T context, Action<ParticleEffectPlayer, T> what)
    {
        // The context is handed through, so callers can pass static lambdas that capture nothing.
        what(this, context);
        if (includeChildren) ForEachBelow(Owner, context, what);
    }

    static void ForEachBelow<T>(SceneObject o, T context, Action<ParticleEffectPlayer, T> what)
    {
        foreach (var child in o.Children)
        {
            var player = child.Get<ParticleEffectPlayer>();
            if (player != null) what(player, context);
            // Descends even where a child has no player, so players at any depth are reached.
            ForEachBelow(child, context, what);
        }
    }

    // The particles as parts of a mesh, for a renderer that batches several effects.

    /// <summary>Writes the four corners of each particle as it was last shown.</summary>
    /// <param name="worldToMesh">Into the mesh's space; the identity for a <see cref="ParticleEffectBatchRenderer"/>.</param>
    /// <returns>The number of corners.</returns>
    public int BuildGeometry(Span<VertexData> vertices, in Matrix4x4 worldToMesh)
    {
        // Quads are read below, so the job must be done. Particle i fills corners 4i to 4i + 3,
        // and a span shorter than four times ParticleCount makes Slice throw.
        CompleteJobs();
        for (int i = 0; i < ParticleCount; i++)
            ParticleEffectUtility.WriteCorners(m_job!.Quads[i], worldToMesh, vertices.Slice(4 * i, 4));
        return 4 * ParticleCount;
    }

    /// <inheritdoc cref="BuildGeometry(Span{VertexData}, in Matrix4x4)"/>
    public int BuildGeometry(Span<VertexDataRich> vertices, in Matrix4x4 worldToMesh)
    {
        CompleteJobs();
        // Allocated once outside the loop, since stack memory is freed only when the method
        // returns.
        Span<VertexData> corners = stackalloc VertexData[4];
        for (int i = 0; i < ParticleCount; i++)
        {
            ref readonly var particle = ref m_job!.Particles[i];
            ParticleEffectUtility.WriteCorners(m_job.Quads[i], worldToMesh, corners);
            var extras = ExtrasOf(particle, m_effectTemplate!.BlittableData);
            // The four corners share place and motion, from which a shader can work out the whole
            // particle. Rotation is kept in degrees and converted here.
            var place = new Vector4(particle.Position, particle.Rotation * Angles.ToRadians, particle.Scale);
            var motion = new Vector4(particle.Velocity, particle.Age, particle.RemainingLifetime);
            for (int k = 0; k < 4; k++)
            {
                vertices[4 * i + k] = new VertexDataRich(
                    corners[k].Position, corners[k].Color, corners[k].UV, extras.Custom1, extras.Custom2, place, motion);
            }
        }

        return 4 * ParticleCount;
    }
}
