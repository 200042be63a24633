/*
 * Bundles a pooled object with the two components that users of the pool need, so that nobody has
 * to look them up.
 */
using Engine.Drawing;

namespace Foundation.ParticleSystems;

/// <summary>A bare particle system that the <see cref="ParticleService"/> lends.</summary>
public sealed class PooledParticleSystemEntry
{
    internal PooledParticleSystemEntry(SceneObject pool)
    {
        Object = new SceneObject("ParticleSystem", pool);
        Object.SetActive(false);
        System = Object.Add<ParticleSystem>();
        // Set while the object is still off, so that switching it on later starts nothing by
        // itself.
        System.PlayOnEnable = false;
        SortingGroup = Object.Add<SortingGroup>();
    }

    public SceneObject Object { get; }

    public ParticleSystem System { get; }

    public SortingGroup SortingGroup { get; }
}
