using System.Numerics;

namespace Engine.Drawing;

/// <summary>The ribbons behind particles. Each particle owns a row of places, counted on as it moves.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>Places that one trail is made of.</summary>
    const int TrailLength = 12;

    static readonly RibbonPoint[] s_ribbon = new RibbonPoint[TrailLength + 1];

    Vector3[] m_trails = [];

    /// <summary>Gives a new particle a trail that has yet to grow.</summary>
    void BeginTrail(int index, Vector3 place)
    {
        if (m_trails.Length < m_particles.Length * TrailLength) Array.Resize(ref m_trails, m_particles.Length * TrailLength);
        m_trails.AsSpan(index * TrailLength, TrailLength).Fill(place);
    }

    void KeepTrail(int from, int to) => m_trails.AsSpan(from * TrailLength, TrailLength).CopyTo(m_trails.AsSpan(to * TrailLength));

    /// <summary>Moves the places on, as far as the time that passed is of the trail's own.</summary>
    void MoveTrail(int index, in Particle particle, float before, ParticleTrails trails)
    {
        float step = trails.Lifetime / TrailLength;
        var places = m_trails.AsSpan(index * TrailLength, TrailLength);
        int moves = Math.Min((int)(particle.Age / step) - (int)(before / step), TrailLength);
        for (int i = 0; i < moves; i++)
        {
            places[..^1].CopyTo(places[1..]);
            places[0] = particle.Position;
        }
    }

    void DrawTrails(in DrawContext context, ParticleTrails trails)
    {
        context.Quads.MakeWay();
        var place = PlaceOfSpace(out float scale);
        var ribbons = CameraLoop.Scene.Ribbons;
        for (int i = 0; i < m_count; i++)
        {
            ref readonly var particle = ref m_particles[i];
            var (size, color) = SizeAndColor(particle, m_effect!.Look);
            for (int step = 0; step <= TrailLength; step++)
            {
                float along = step / (float)TrailLength;
                var point = step == 0 ? particle.Position : m_trails[i * TrailLength + step - 1];
                s_ribbon[step] = new RibbonPoint(
                    Vector3.Transform(point, place),
                    trails.Width.Evaluate(along) * size * scale,
                    color * trails.Color.Evaluate(along),
                    along);
            }

            ribbons.Add(s_ribbon, context.Camera.Owner.Position);
        }

        ribbons.Draw(null, null);
    }
}
