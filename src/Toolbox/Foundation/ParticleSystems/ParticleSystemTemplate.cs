using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.ParticleSystems;

/// <summary>
/// One node of an effect's tree: its transform, its effect and its children. Applying it to a pooled system only copies
/// references, so it is cheap; the <see cref="Effect"/> of a rented system is shared and must not be changed.
/// </summary>
public sealed class ParticleSystemTemplate
{
    public List<ParticleSystemTemplate> Children { get; } = [];

    public Vector3 LocalPosition { get; private set; }

    public Quaternion LocalRotation { get; private set; } = Quaternion.Identity;

    public Vector3 Scale { get; private set; } = Vector3.One;

    /// <summary>The object is on from the start.</summary>
    public bool InitialState { get; private set; } = true;

    /// <summary>At the root: the effect begins when its <see cref="ParticleSystemInstance"/> is enabled.</summary>
    public bool PlayOnAwake { get; private set; }

    /// <summary>Null for a node that only holds others.</summary>
    public ParticleEffect? Effect { get; private set; }

    public Color Tint { get; private set; } = Color.White;

    /// <summary>See <see cref="ParticleSystem.Anchor"/>.</summary>
    public SceneObject? Anchor { get; private set; }

    /// <summary>See <see cref="ParticleSystem.ShapeSource"/>.</summary>
    public Renderer? ShapeSource { get; private set; }

    public Material[] Materials { get; private set; } = [];

    public int SortingLayer { get; private set; }

    public int SortingOrder { get; private set; }

    public bool IsSortingGroupEnabled { get; private set; }

    public int SortingGroupLayer { get; private set; }

    public int SortingGroupOrder { get; private set; }

    public bool SortAtRoot { get; private set; }

    /// <summary>Takes everything over from an object, which may lack a particle system or a sorting group.</summary>
    public void Build(SceneObject source)
    {
        (LocalPosition, LocalRotation, Scale) = (source.LocalPosition, source.LocalRotation, source.LocalScale);
        InitialState = source.ActiveSelf;
        if (source.TryGet<ParticleSystem>(out var system))
        {
            (Effect, Tint, Anchor, Materials, PlayOnAwake) =
                (system.Effect, system.Tint, system.Anchor, system.Materials, system.PlayOnEnable);
            (SortingLayer, SortingOrder, ShapeSource) = (system.SortingLayer, system.SortingOrder, system.ShapeSource);
        }

        if (!source.TryGet<SortingGroup>(out var group)) return;
        IsSortingGroupEnabled = group.Enabled;
        (SortingGroupLayer, SortingGroupOrder, SortAtRoot) = (group.SortingLayer, group.SortingOrder, group.AtRoot);
    }

    /// <summary>Makes the system show what this node shows. Place and activity are up to the caller.</summary>
    public ParticleSystem ApplyTo(PooledParticleSystemEntry entry)
    {
        var (system, group) = (entry.System, entry.SortingGroup);
        (system.Effect, system.Tint, system.Anchor, system.Materials) = (Effect, Tint, Anchor, Materials);
        (system.SortingLayer, system.SortingOrder) = (SortingLayer, SortingOrder);
        (system.ShapeSource, system.EmitterVelocity) = (ShapeSource, null);
        group.Enabled = IsSortingGroupEnabled;
        (group.SortingLayer, group.SortingOrder, group.AtRoot) = (SortingGroupLayer, SortingGroupOrder, SortAtRoot);
        return system;
    }
}
