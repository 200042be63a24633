using System.Numerics;

namespace Engine.Drawing;

/// <summary>The particles of a system in the order of their births, and the points of the trail behind each.</summary>
sealed class ParticleBuffer
{
    /// <summary>The number of points in one trail.</summary>
    public const int TrailLength = 12;

    static int[] s_order = new int[64];
    static float[] s_distances = new float[64];

    Particle[] m_particles = [];

    /// <summary>The points of all trails; w is the distance travelled up to the point.</summary>
    Vector4[] m_trails = [];

    /// <summary>The index of the oldest particle, once slots are being reused.</summary>
    int m_oldest;

    public int Count { get; private set; }

    public Span<Particle> All => m_particles.AsSpan(0, Count);

    public ref Particle this[int index] => ref m_particles[index];

    public void Clear() => Count = m_oldest = 0;

    /// <summary>No particle can be born before another one is gone.</summary>
    public bool IsFull(ParticleEffect effect) => Count >= effect.MaxParticles && (effect.End == ParticleEnd.Vanish || Count == 0);

    /// <summary>Finds a free slot, or reuses that of the oldest particle if it is only waiting to be replaced.</summary>
    public int MakeRoom(ParticleEffect effect)
    {
        if (Count >= effect.MaxParticles)
        {
            int oldest = m_oldest;
            m_oldest = (m_oldest + 1) % Count;
            return oldest;
        }

        if (Count == m_particles.Length)
            Array.Resize(ref m_particles, Math.Min(Math.Max(Count * 2, 16), effect.MaxParticles));
        return Count++;
    }

    /// <summary>Closes a gap that particles left which are gone.</summary>
    public void Move(int from, int to, bool withTrail)
    {
        m_particles[to] = m_particles[from];
        if (withTrail && m_trails.Length > 0) TrailOf(from).CopyTo(TrailOf(to));
    }

    /// <summary>Forgets all particles but the first ones.</summary>
    public void Truncate(int count)
    {
        Count = count;
        if (m_oldest >= count) m_oldest = 0;
    }

    /// <summary>The trail of a particle. For those that flew before the effect had trails, it begins where they are.</summary>
    public Span<Vector4> TrailOf(int index)
    {
        int known = m_trails.Length / TrailLength;
        if (known < m_particles.Length)
        {
            Array.Resize(ref m_trails, m_particles.Length * TrailLength);
            for (int i = known; i < Count; i++) BeginTrail(i, m_particles[i].Position);
        }

        return m_trails.AsSpan(index * TrailLength, TrailLength);
    }

    /// <summary>Gives a new particle a trail that has yet to grow.</summary>
    public void BeginTrail(int index, Vector3 point) => TrailOf(index).Fill(new Vector4(point, 0));

    /// <summary>The index of a particle by age, 0 for the oldest.</summary>
    public int ByAge(int index) => m_oldest == 0 ? index : (m_oldest + index) % Count;

    /// <summary>The index of a particle by the order of drawing. Those by distance need a <see cref="Sort"/> before.</summary>
    public int InOrder(int index, ParticleOrder order) => order switch
    {
        ParticleOrder.OldestFirst => ByAge(index),
        ParticleOrder.YoungestFirst => ByAge(Count - 1 - index),
        ParticleOrder.FarthestFirst => s_order[index],
        _ => s_order[Count - 1 - index],
    };

    /// <summary>Prepares an order by distance, which holds until any system's next one.</summary>
    public void Sort(ParticleOrder order, Camera camera, in Matrix4x4 toWorld)
    {
        if (order < ParticleOrder.FarthestFirst) return;
        if (s_order.Length < Count) (s_order, s_distances) = (new int[Count * 2], new float[Count * 2]);
        for (int i = 0; i < Count; i++)
            (s_order[i], s_distances[i]) = (i, -camera.DistanceOf(Vector3.Transform(m_particles[i].Position, toWorld)));
        s_distances.AsSpan(0, Count).Sort(s_order.AsSpan(0, Count));
    }
}
