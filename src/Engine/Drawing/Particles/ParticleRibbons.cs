/*
 * Turns living particles into camera-facing strips of points and hands them to the scene's ribbon
 * renderer. With a ribbon count of zero, each particle that has a trail gets a strip from its
 * current place back through its stored past positions; otherwise particles are sorted into
 * threads by number, and each thread becomes one strip from its youngest to its oldest. Both paths
 * work out look and points in the same way, then turn the distance along the strip into a texture
 * coordinate. Strips are gathered first and drawn together at the end with one material. The
 * static arrays are scratch space that successive draws reuse.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>Draws the trails behind particles, or the ribbons that run from one to the next.</summary>
readonly ref struct ParticleRibbons(ParticleBuffer particles, ParticleTrails trails, ParticleView view, Color tint, Vector3 eye)
{
    const uint VaryColor = 16, VaryLook = 76;

    static readonly Material s_litTrail = new() { Shader = "ribbon-lit", Blend = BlendMode.Normal, Cull = CullMode.None };
    static readonly ShaderProperty s_shadowBias = new("_ShadowBias");
    static readonly ShaderValues s_trailValues = new();

    /// <summary>
    /// Holds one strip at a time: the next call of RibbonOf hands out the same memory.
    /// </summary>
    static RibbonPoint[] s_ribbon = new RibbonPoint[64];

    /// <summary>For each particle, its thread in the upper half and its rank by youth in the lower one.</summary>
    static long[] s_threads = [];

    /// <param name="emitter">Where ribbons may begin.</param>
    public void Draw(Vector3 emitter)
    {
        if (trails.Ribbons > 0) AddThreads(emitter);
        for (int i = 0; i < particles.Count && trails.Ribbons == 0; i++)
        {
            if (trails.HasTrail(particles[i])) AddTrail(i);
        }

        s_trailValues.Set(s_shadowBias, trails.ShadowBias);
        CameraLoop.Scene.Ribbons.Draw(trails.Material == null && trails.IsLit ? s_litTrail : trails.Material, s_trailValues);
    }

    void AddTrail(int index)
    {
        const int Length = ParticleBuffer.TrailLength;
        ref readonly var particle = ref particles[index];
        var look = LookOf(particle);
        var trail = particles.TrailOf(index);
        var points = RibbonOf(Length + 1);
        for (int i = 0; i <= Length; i++)
        {
            // Point 0 is the particle's present place, still in the system's space; stored points
            // are already in world space if InWorld is set, and transforming them again would
            // displace them.
            var point = i == 0 ? particle.Position : trail[i - 1].AsVector3();
            if (i == 0 || !trails.InWorld) point = Vector3.Transform(point, view.ToWorld);
            points[i] = PointOf(particle, point, look, i / (float)Length);
        }

        var now = trails.InWorld ? Vector3.Transform(particle.Position, view.ToWorld) : particle.Position;
        // W of the newest stored point is the distance covered up to there, so only the step since
        // then is added, measured in the space the trail is stored in.
        float travelled = trail[0].W + Vector3.Distance(trail[0].AsVector3(), now);
        AddRibbon(points, trails.InWorld ? travelled : travelled * ParticleCoordinates.ScaleOf(view.ToWorld));
    }

    void AddThreads(Vector3 emitter)
    {
        int count = particles.Count;
        if (s_threads.Length < count) s_threads = new long[count * 2];
        var threads = s_threads.AsSpan(0, count);
        for (int i = 0; i < count; i++)
        {
            ref readonly var particle = ref particles[particles.ByAge(count - 1 - i)];
            // Sorting by this key groups threads and puts the youngest first in each. With 3
            // ribbons, particle number 7 at rank 2 gets thread 1 in the upper half and 2 in the
            // lower.
            threads[i] = (long)(particle.Number % trails.Ribbons) << 32 | (uint)i;
        }

        threads.Sort();
        for (int first = 0, next = 1; first < count; first = next++)
        {
            while (next < count && threads[next] >> 32 == threads[first] >> 32) next++;
            AddThread(threads[first..next], emitter);
        }
    }

    /// <summary>From the youngest particle of a thread to the oldest.</summary>
    void AddThread(ReadOnlySpan<long> thread, Vector3 emitter)
    {
        // The number of segments, one less than the points. Three particles give shares 0, 1/2, 1,
        // or with the emitter in front 0, 1/3, 2/3, 1. A lone particle without the emitter draws
        // nothing.
        int count = 0, last = trails.StartsAtEmitter ? thread.Length : thread.Length - 1;
        if (last < 1) return;
        var points = RibbonOf(last + 1);
        foreach (long entry in thread)
        {
            ref readonly var particle = ref particles[particles.ByAge(particles.Count - 1 - (int)entry)];
            var look = LookOf(particle);
            if (count == 0 && trails.StartsAtEmitter) points[count++] = PointOf(particle, emitter, look, 0);
            points[count] = PointOf(particle, Vector3.Transform(particle.Position, view.ToWorld), look, count / (float)last);
            count++;
        }

        AddRibbon(points, travelled: null);
    }

    /// <param name="points">From the particle to the end.</param>
    /// <param name="travelled">The distance that the first point has come; null uses the ribbon's length.</param>
    void AddRibbon(Span<RibbonPoint> points, float? travelled)
    {
        float whole = 0, length = 0;
        // The whole length must be known before the loop below, as Stretch divides by it and
        // Static may subtract it.
        for (int i = 1; i < points.Length; i++) whole += Vector3.Distance(points[i - 1].Position, points[i].Position);
        for (int i = 0; i < points.Length; i++)
        {
            if (i > 0) length += Vector3.Distance(points[i - 1].Position, points[i].Position);
            float along = trails.TextureMode switch
            {
                TrailTextureMode.Stretch => length / MathF.Max(whole, 1e-6f),
                TrailTextureMode.Tile => length,
                TrailTextureMode.Repeat => i,
                TrailTextureMode.Static => length - (travelled ?? whole),
                _ => points[i].Along,
            };
            // Replaces the share from 0 to 1, which PointOf has already used for width and colour.
            // Static keeps the texture in place: 3 behind a particle that has come 10 gives -7,
            // and after 2 more the same spot gives 5 - 12, again -7.
            points[i] = points[i] with { Along = along * trails.TextureScale.X };
        }

        CameraLoop.Scene.Ribbons.Add(points, eye, trails.TextureScale.Y);
    }

    (float Width, Color Color) LookOf(in Particle particle)
    {
        var (size, color) = view.SizeAndColor(particle);
        if (!trails.InheritsColor) color = tint;
        if (trails.ColorOverLifetime != null) color *= trails.ColorOverLifetime.Evaluate(particle.Life, particle.Vary(VaryColor));
        return ((trails.SizeAffectsWidth ? size.X : 1) * view.Scale, color);
    }

    RibbonPoint PointOf(in Particle particle, Vector3 point, (float Width, Color Color) look, float along)
    {
        // One random value serves width and colour, and stays the same for all points of a
        // particle's trail.
        float random = particle.Vary(VaryLook);
        return new RibbonPoint(
            point, trails.Width.Evaluate(along, random) * look.Width, look.Color * trails.Color.Evaluate(along, random), along);
    }

    static Span<RibbonPoint> RibbonOf(int points)
    {
        // The span may still hold an earlier strip, so callers have to fill every point.
        if (s_ribbon.Length < points) s_ribbon = new RibbonPoint[points * 2];
        return s_ribbon.AsSpan(0, points);
    }
}
