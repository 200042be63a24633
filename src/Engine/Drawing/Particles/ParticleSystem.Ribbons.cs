/*
 * Builds ribbons from particles and hands them to the scene's ribbon renderer. DrawTrails takes
 * one of two ways: AddTrail draws each particle's recorded places, while AddThreads links
 * different particles into shared threads. Both fill points through PointOf and end in AddRibbon,
 * which sets the texture coordinates. The point and thread buffers are static and reused by all
 * systems, so two systems must not draw at the same time.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>How trails and ribbons are drawn.</summary>
public sealed partial class ParticleSystem
{
    static readonly Material s_litTrail = new() { Shader = "ribbon-lit", Blend = BlendMode.Normal, Cull = CullMode.None };
    static readonly ShaderProperty s_shadowBias = new("_ShadowBias");
    static readonly ShaderValues s_trailValues = new();

    static RibbonPoint[] s_ribbon = new RibbonPoint[64];

    /// <summary>For each particle, its thread in the upper half and its rank by youth in the lower one.</summary>
    static long[] s_threads = [];

    void DrawTrails(in DrawContext context, ParticleTrails trails)
    {
        context.Quads.EndBatch();
        var place = PlaceOfSpace(out float scale);
        var eye = context.Camera.Owner.Position;
        if (trails.Ribbons > 0) AddThreads(trails, place, scale, eye);
        // With threads in use, the condition fails at once and no single trails are added.
        for (int i = 0; i < m_count && trails.Ribbons == 0; i++)
        {
            if (HasTrail(m_particles[i], trails)) AddTrail(i, trails, place, scale, eye);
        }

        s_trailValues.Set(s_shadowBias, trails.ShadowBias);
        CameraLoop.Scene.Ribbons.Draw(trails.Material == null && trails.IsLit ? s_litTrail : trails.Material, s_trailValues);
    }

    void AddTrail(int index, ParticleTrails trails, in Matrix4x4 place, float scale, Vector3 eye)
    {
        ref readonly var particle = ref m_particles[index];
        var look = LookOfTrail(particle, trails, scale);
        var places = m_trails.AsSpan(index * TrailLength, TrailLength);
        // One point more than the recorded places, because the ribbon begins at the particle's
        // current position.
        var points = RibbonOf(TrailLength + 1);
        for (int i = 0; i <= TrailLength; i++)
        {
            var point = i == 0 ? particle.Position : places[i - 1].AsVector3();
            // Recorded places are already in the world if the trail is, but the particle's own
            // position is in its space and needs the transform either way.
            if (i == 0 || !trails.InWorld) point = Vector3.Transform(point, place);
            points[i] = PointOf(trails, particle, point, look, i / (float)TrailLength);
        }

        // W holds the distance travelled up to a recorded place; the way from the latest one to
        // the particle is added. Outside the world this is in local units and needs scaling.
        float travelled = places[0].W + Vector3.Distance(places[0].AsVector3(), TrailPlace(particle, trails));
        AddRibbon(points, trails, eye, trails.InWorld ? travelled : travelled * ScaleOf(place));
    }

    void AddThreads(ParticleTrails trails, in Matrix4x4 place, float scale, Vector3 eye)
    {
        if (s_threads.Length < m_count) s_threads = new long[m_count * 2];
        var threads = s_threads.AsSpan(0, m_count);
        for (int i = 0; i < m_count; i++)
        {
            ref readonly var particle = ref m_particles[ByAge(m_count - 1 - i)];
            // Each parent gets its own block of thread numbers: with 3 ribbons, particle 7 is in
            // thread 1, and under parent 2 in thread 2 * 3 + 1 = 7.
            long thread = (trails.SplitsByParent ? particle.Parent * trails.Ribbons : 0) + particle.Number % trails.Ribbons;
            threads[i] = thread << 32 | (uint)i;
        }

        // One sort groups the threads by the upper half and orders each from young to old by the
        // lower half.
        threads.Sort();
        // After the inner loop, next is where the following thread starts; first takes that value
        // before next moves on.
        for (int first = 0, next = 1; first < m_count; first = next++)
        {
            while (next < m_count && threads[next] >> 32 == threads[first] >> 32) next++;
            AddThread(threads[first..next], trails, place, scale, eye);
        }
    }

    /// <summary>From the youngest particle of a thread to the oldest.</summary>
    void AddThread(ReadOnlySpan<long> thread, ParticleTrails trails, in Matrix4x4 place, float scale, Vector3 eye)
    {
        // The index of the last point. An emitter adds a point, so 3 particles give last = 3 and
        // shares of 0, 1/3, 2/3 and 1. A single point makes no ribbon.
        int count = 0, last = trails.StartsAtEmitter ? thread.Length : thread.Length - 1;
        if (last < 1) return;
        var points = RibbonOf(last + 1);
        foreach (long entry in thread)
        {
            // The cast drops the thread number and leaves the rank, which leads back to the
            // particle.
            ref readonly var particle = ref m_particles[ByAge(m_count - 1 - (int)entry)];
            var look = LookOfTrail(particle, trails, scale);
            if (count == 0 && trails.StartsAtEmitter) points[count++] = PointOf(trails, particle, Owner.Position, look, 0);
            points[count] = PointOf(trails, particle, Vector3.Transform(particle.Position, place), look, count / (float)last);
            count++;
        }

        AddRibbon(points, trails, eye, travelled: null);
    }

    /// <param name="travelled">The distance that the first point has come; null uses the ribbon's length.</param>
    static void AddRibbon(Span<RibbonPoint> points, ParticleTrails trails, Vector3 eye, float? travelled)
    {
        float whole = 0, length = 0;
        // The whole length is needed before the first point can be mapped, hence a pass of its
        // own.
        for (int i = 1; i < points.Length; i++) whole += Vector3.Distance(points[i - 1].Position, points[i].Position);
        for (int i = 0; i < points.Length; i++)
        {
            if (i > 0) length += Vector3.Distance(points[i - 1].Position, points[i].Position);
            // Static ties the texture to the ground: a point 4 behind a head that has travelled 10
            // gets -6, and still 5 - 11 = -6 when the head is 1 further on. Without a travelled
            // distance, the oldest point is fixed at 0.
            float along = trails.TextureMode switch
            {
                TrailTextureMode.Stretch => length / MathF.Max(whole, 1e-6f),
                TrailTextureMode.Tile => length,
                TrailTextureMode.Repeat => i,
                TrailTextureMode.Static => length - (travelled ?? whole),
                _ => points[i].Along,
            };
            points[i] = points[i] with { Along = along * trails.TextureScale.X };
        }

        CameraLoop.Scene.Ribbons.Add(points, eye, trails.TextureScale.Y);
    }

    (float Width, Color Color) LookOfTrail(in Particle particle, ParticleTrails trails, float scale)
    {
        var (size, color) = SizeAndColor(particle, m_effect!);
        if (!trails.InheritsColor) color = Tint;
        // This color follows the particle's life, whereas the one in PointOf runs along the
        // ribbon; they are multiplied.
        if (trails.ColorOverLifetime != null) color *= trails.ColorOverLifetime.Evaluate(particle.Life, particle.Vary(VaryTrail));
        return ((trails.SizeAffectsWidth ? size.X : 1) * scale, color);
    }

    static RibbonPoint PointOf(
        ParticleTrails trails, in Particle particle, Vector3 point, (float Width, Color Color) look, float along)
    {
        float random = particle.Vary(VaryTrail + 60);
        return new RibbonPoint(
            point, trails.Width.Evaluate(along, random) * look.Width, look.Color * trails.Color.Evaluate(along, random), along);
    }

    /// <summary>
    /// The span holds leftovers from earlier ribbons, so callers must fill each point, and be done
    /// with it before the next call reuses the buffer.
    /// </summary>
    static Span<RibbonPoint> RibbonOf(int points)
    {
        if (s_ribbon.Length < points) s_ribbon = new RibbonPoint[points * 2];
        return s_ribbon.AsSpan(0, points);
    }
}
