using System.Numerics;
using Engine.Drawing;

namespace Core.Boosters;

/// <summary>Receives the wand's animation events and records when and where its cast lands.</summary>
public sealed class FairyDustWandEvents : Component
{
    public const string CastLandedFunction = nameof(OnCastLanded);

    SceneObject? m_head;

    public bool CastLanded { get; private set; }

    public Vector3 LandedAt { get; private set; }

    public static FairyDustWandEvents? Attach(SceneObject? wand) => wand != null ? wand.GetOrAdd<FairyDustWandEvents>() : null;

    /// <summary>The middle of its mesh, if it has one.</summary>
    public static Vector3 PointOf(SceneObject anchor) =>
        anchor.TryGet<MeshRenderer>(out var renderer) && renderer.Mesh != null
            ? anchor.ToWorld(renderer.Mesh.Bounds.Center)
            : anchor.Position;

    /// <summary>Waits for the next cast.</summary>
    /// <param name="head">The wand's tip.</param>
    public void Arm(SceneObject? head) => (CastLanded, m_head) = (false, head);

    [Callable]
    public void OnCastLanded() => (CastLanded, LandedAt) = (true, PointOf(m_head != null ? m_head : Owner));
}
