using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Draws a rope as one smooth tube in place of its links. A rope at rest is built once and then costs nothing.</summary>
[ExecutionOrder(100)]
public sealed class RopeTubeView : Component
{
    const int CurveResolution = 64;

    /// <summary>Seconds in which what is seen of a rope that is gone gets thinner, until it is gone, too.</summary>
    const float ThinningTime = 0.25f;

    /// <summary>The rope; defaults to the nearest one on this object or an ancestor.</summary>
    [Authored] Component? m_source;

    [Authored] TubeMeshConfig m_config = new();

    /// <summary>A factor on the radius, from 0 at the rope's start to 1 at its end.</summary>
    [Authored] Curve? m_radiusCurve;

    [Authored] bool m_enabledInPlay = true;

    readonly List<Vector3> m_nodes = new(64);

    IRopeTubeSource? m_rope;
    MeshRenderer? m_renderer;
    TubeMeshGenerator? m_generator;

    /// <summary>The rope that the tube stands in for; null while the links are shown.</summary>
    (int Nodes, int Generation)? m_shown;

    bool m_builtWhileResting;
    float m_thickness;

    public override void OnCreate()
    {
        m_renderer = Get<MeshRenderer>();
        m_rope = m_source as IRopeTubeSource ?? Owner.GetAbove<IRopeTubeSource>(includeInactive: true);
    }

    public override void OnEnable()
    {
        m_generator = new TubeMeshGenerator(m_config);
        m_generator.SetRadiusCurve(m_radiusCurve, CurveResolution);
    }

    public override void OnLateUpdate()
    {
        if (m_rope == null || m_generator == null) return;
        var present = (m_rope.NodeCount, m_rope.RebuildGeneration);
        if (present.NodeCount == 0 && m_shown != null)
        {
            ThinOut(m_generator);
            return;
        }

        bool isResting = m_rope.IsResting;
        if (m_enabledInPlay && m_shown == present && isResting && m_builtWhileResting) return;
        m_builtWhileResting = isResting;
        Show(m_enabledInPlay && present.NodeCount >= 2 && Build(m_rope, m_generator) ? present : null);
    }

    public override void OnDisable()
    {
        Show(null);
        m_generator?.Dispose();
        m_generator = null;
    }

    bool Build(IRopeTubeSource rope, TubeMeshGenerator generator)
    {
        rope.GetRopeNodesWorld(m_nodes);
        var nodes = CollectionsMarshal.AsSpan(m_nodes);
        var toLocal = Owner.WorldToLocal;
        foreach (ref var node in nodes) node = Vector3.Transform(node, toLocal);
        m_thickness = 1;
        return generator.Build(nodes);
    }

    void ThinOut(TubeMeshGenerator generator)
    {
        m_thickness -= Time.Delta / ThinningTime;
        if (m_thickness > 0) generator.Build(CollectionsMarshal.AsSpan(m_nodes), m_thickness);
        else Show(null);
    }

    void Show((int Nodes, int Generation)? rope)
    {
        if (rope == m_shown) return;
        m_shown = rope;
        m_rope?.SetRodRenderersVisible(rope == null);
        if (m_renderer != null) m_renderer.Mesh = rope != null ? m_generator?.Mesh : null;
    }
}
