using System.Numerics;

namespace Engine.Drawing;

/// <summary>The trails behind particles. Each particle owns a fixed number of trail points.</summary>
public sealed partial class ParticleSystem
{
    /// <summary>The number of points in one trail.</summary>
    const int TrailLength = 12;

    /// <summary>The points of all trails; w is the distance travelled up to the point.</summary>
    Vector4[] m_trails = [];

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
        m_trails.AsSpan(index * TrailLength, TrailLength).Fill(new Vector4(TrailPlace(m_particles[index], trails), 0));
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
            var now = TrailPlace(particle, trails);
            float way = Vector3.Distance(now, places[0].AsVector3());
            if (way >= trails.MinVertexDistance) places[0] = new Vector4(now, places[0].W + way);
        }
    }

    Vector3 TrailPlace(in Particle particle, ParticleTrails trails) =>
        trails.InWorld ? Vector3.Transform(particle.Position, PlaceOfSpace(out _)) : particle.Position;
}
