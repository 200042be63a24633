using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The ribbons behind particles. Each particle owns a row of places, counted on as it moves.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>The number of points in one trail.</summary>
    const int TrailLength = 12;

    static RibbonPoint[] s_ribbon = new RibbonPoint[64];

    Vector3[] m_trails = [];

    static float TrailLifetime(in Particle particle, ParticleTrails trails)
    {
        float size = trails.SizeAffectsLifetime ? particle.Size.X : 1;
        return MathF.Max(trails.Lifetime.Evaluate(0, particle.Vary(VaryTrail + 30)) * size, 0.001f);
    }

    static bool HasTrail(in Particle particle, ParticleTrails trails) =>
        trails.Ratio >= 1 || particle.Vary(VaryTrail) < trails.Ratio;

    /// <summary>The trail of a dead particle is still visible.</summary>
    static bool TrailLasts(in Particle particle, ParticleTrails trails) =>
        !trails.DieWithParticles && trails.Ribbons == 0 && particle.Age < particle.Lifetime + TrailLifetime(particle, trails);

    /// <summary>Gives a new particle a trail that has yet to grow.</summary>
    void BeginTrail(int index, ParticleTrails trails)
    {
        if (trails.Ribbons > 0) return;
        if (m_trails.Length < m_particles.Length * TrailLength) Array.Resize(ref m_trails, m_particles.Length * TrailLength);
        m_trails.AsSpan(index * TrailLength, TrailLength).Fill(TrailPlace(m_particles[index], trails));
    }

    void KeepTrail(int from, int to)
    {
        if (m_trails.Length > 0) m_trails.AsSpan(from * TrailLength, TrailLength).CopyTo(m_trails.AsSpan(to * TrailLength));
    }

    /// <summary>Moves the places on, as far as the time that passed is of the trail's own.</summary>
    void MoveTrail(int index, in Particle particle, float before, ParticleTrails trails)
    {
        if (trails.Ribbons > 0) return;
        float step = TrailLifetime(particle, trails) / TrailLength;
        var places = m_trails.AsSpan(index * TrailLength, TrailLength);
        int moves = Math.Min((int)(particle.Age / step) - (int)(before / step), TrailLength);
        for (int i = 0; i < moves; i++)
        {
            places[..^1].CopyTo(places[1..]);
            places[0] = TrailPlace(particle, trails);
        }
    }

    Vector3 TrailPlace(in Particle particle, ParticleTrails trails) =>
        trails.InWorld ? Vector3.Transform(particle.Position, PlaceOfSpace(out _)) : particle.Position;

    void DrawTrails(in DrawContext context, ParticleTrails trails)
    {
        context.Quads.MakeWay();
        var place = PlaceOfSpace(out float scale);
        var eye = context.Camera.Owner.Position;
        for (int i = 0; i < trails.Ribbons; i++) AddRibbon(i, trails, place, scale, eye);
        for (int i = 0; i < m_count && trails.Ribbons == 0; i++)
        {
            if (HasTrail(m_particles[i], trails)) AddTrail(i, trails, place, scale, eye);
        }

        CameraLoop.Scene.Ribbons.Draw(trails.Material, null);
    }

    void AddTrail(int index, ParticleTrails trails, in Matrix4x4 place, float scale, Vector3 eye)
    {
        ref readonly var particle = ref m_particles[index];
        var (width, color) = LookOfTrail(particle, trails, scale);
        var points = RibbonOf(TrailLength + 1);
        for (int i = 0; i <= TrailLength; i++)
        {
            var point = i == 0 ? particle.Position : m_trails[index * TrailLength + i - 1];
            if (i == 0 || !trails.InWorld) point = Vector3.Transform(point, place);
            points[i] = PointOf(trails, point, width, color, i / (float)TrailLength);
        }

        AddRibbon(points, trails, eye);
    }

    /// <summary>From the youngest particle of a thread to the oldest.</summary>
    void AddRibbon(int thread, ParticleTrails trails, in Matrix4x4 place, float scale, Vector3 eye)
    {
        int count = 0, last = trails.StartsAtEmitter ? 0 : -1;
        for (int i = 0; i < m_count; i++)
        {
            if (m_particles[i].Number % trails.Ribbons == thread) last++;
        }

        if (last < 1) return;
        var points = RibbonOf(last + 1);
        for (int i = m_count - 1; i >= 0; i--)
        {
            ref readonly var particle = ref m_particles[ByAge(i)];
            if (particle.Number % trails.Ribbons != thread) continue;
            var (width, color) = LookOfTrail(particle, trails, scale);
            if (count == 0 && trails.StartsAtEmitter) points[count++] = PointOf(trails, Owner.Position, width, color, 0);
            points[count] = PointOf(trails, Vector3.Transform(particle.Position, place), width, color, count / (float)last);
            count++;
        }

        AddRibbon(points, trails, eye);
    }

    static void AddRibbon(Span<RibbonPoint> points, ParticleTrails trails, Vector3 eye)
    {
        float length = 0;
        for (int i = 0; i < points.Length && trails.TextureLength > 0; i++)
        {
            if (i > 0) length += Vector3.Distance(points[i - 1].Position, points[i].Position);
            points[i] = points[i] with { Along = length / trails.TextureLength };
        }

        CameraLoop.Scene.Ribbons.Add(points, eye);
    }

    (float Width, Color Color) LookOfTrail(in Particle particle, ParticleTrails trails, float scale)
    {
        var (size, color) = SizeAndColor(particle, m_effect!);
        if (!trails.InheritsColor) color = Tint;
        if (trails.ColorOverLifetime != null) color *= trails.ColorOverLifetime.Evaluate(particle.Life, particle.Vary(VaryTrail));
        return ((trails.SizeAffectsWidth ? size.X : 1) * scale, color);
    }

    static RibbonPoint PointOf(ParticleTrails trails, Vector3 point, float width, Color color, float along) =>
        new(point, trails.Width.Evaluate(along) * width, color * trails.Color.Evaluate(along), along);

    static Span<RibbonPoint> RibbonOf(int points)
    {
        if (s_ribbon.Length < points) s_ribbon = new RibbonPoint[points * 2];
        return s_ribbon.AsSpan(0, points);
    }
}
