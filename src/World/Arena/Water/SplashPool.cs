using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>A pool of the instances of one splash template. They are destroyed with their parent.</summary>
sealed class SplashPool(WaterSplash template, SceneObject parent)
{
    readonly List<PooledSplash> m_items = [];

    /// <summary>Seconds from playing the template to its first particles.</summary>
    public float StartDelay { get; } = template.Owner.GetAllBelow<ParticleSystem>(includeInactive: true)
        .Select(static system => system.Effect != null ? MathF.Max(0, system.Effect.Delay.ConstantMax) : 0)
        .DefaultIfEmpty().Min();

    /// <summary>
    /// An idle instance, a new one, or the oldest cut short. A minor splash gets null once the pool has that size.
    /// </summary>
    public WaterSplash? Claim(bool minor, int sizeForMinor)
    {
        var item = FindIdle();
        if (item == null && minor && m_items.Count >= Math.Max(1, sizeForMinor)) return null;
        item ??= m_items.Count < WaterSurface.MaxSplashInstances ? Create() : CutOldest();
        (item.StartedAt, item.Minor) = (Time.Now, minor);
        return item.Splash;
    }

    PooledSplash? FindIdle()
    {
        foreach (var item in m_items)
        {
            if (!item.Splash.IsPlaying) return item;
        }

        return null;
    }

    PooledSplash Create()
    {
        var instance = template.Owner.Clone(parent);
        instance.Name = template.Owner.Name;
        m_items.Add(new PooledSplash(instance.Get<WaterSplash>()!));
        return m_items[^1];
    }

    /// <summary>Minor splashes go first.</summary>
    PooledSplash CutOldest()
    {
        var victim = m_items[0];
        foreach (var item in m_items)
        {
            if (item.Minor == victim.Minor ? item.StartedAt < victim.StartedAt : item.Minor) victim = item;
        }

        victim.Splash.Cut();
        return victim;
    }

    sealed class PooledSplash(WaterSplash splash)
    {
        public WaterSplash Splash { get; } = splash;

        public double StartedAt { get; set; }

        public bool Minor { get; set; }
    }
}
