namespace Foundation.ParticleSystems;

/// <summary>A pool of idle particle systems, so that effects can be assembled without creating any.</summary>
public sealed class ParticleService : Service<ParticleService>
{
    /// <summary>How many there are from the start, and after <see cref="TruncatePool"/>.</summary>
    [Authored] int m_initialCapacity = 32;

    /// <summary>The one returned last is rented first.</summary>
    readonly List<PooledParticleSystemEntry> m_pool = [];

    SceneObject m_root = null!;

    /// <summary>All that were made, whether they are in use or not.</summary>
    int m_count;

    public override void OnCreate()
    {
        base.OnCreate();
        m_root = new SceneObject("ParticleSystemPool");
        m_root.SetActive(false);
        Scenes.KeepAcrossLoads(m_root);
        while (m_count < m_initialCapacity) m_pool.Add(Create());
    }

    /// <summary>Rents a system without an effect. It is switched off and has yet to get a parent.</summary>
    public PooledParticleSystemEntry RentParticleSystem()
    {
        if (m_pool.Count == 0) return Create();
        var entry = m_pool[^1];
        m_pool.RemoveAt(m_pool.Count - 1);
        return entry;
    }

    public void ReleaseParticleSystem(PooledParticleSystemEntry entry)
    {
        if (entry.Object == null)
        {
            // An effect may end with the destruction of its object.
            m_count--;
            return;
        }

        entry.Object.SetActive(false);
        entry.Object.SetParent(m_root, keepWorldPlace: false);
        entry.System.Effect = null;
        m_pool.Add(entry);
    }

    /// <summary>Destroys what is idle beyond the first capacity, the longest idle first.</summary>
    public void TruncatePool()
    {
        int surplus = Math.Clamp(m_count - m_initialCapacity, 0, m_pool.Count);
        for (int i = 0; i < surplus; i++) m_pool[i].Object.Destroy();
        m_pool.RemoveRange(0, surplus);
        m_count -= surplus;
    }

    PooledParticleSystemEntry Create()
    {
        m_count++;
        return new PooledParticleSystemEntry(m_root);
    }
}
