using Engine.Drawing;
using Engine.Maths;

namespace Foundation.Curves;

/// <summary>Shows a curve as a string of balls while its points are being placed. Not for players.</summary>
public sealed class BezierDebugger : Component
{
    /// <summary>If missing, the one of this object.</summary>
    [Authored] BezierCurve? m_curve;

    /// <summary>Their radius.</summary>
    [Authored] float m_debugSphereSize = 0.1f;

    [Authored] Color m_debugSphereColor = new(0, 0, 1);

    /// <summary>Into how many steps the whole way is divided.</summary>
    [Authored] int m_resolution = 100;

    SceneObject? m_balls;

    public override void OnEnable()
    {
        var curve = m_curve != null ? m_curve : Owner.Get<BezierCurve>();
        if (curve == null || curve.Points.Count < 2) return;
        m_balls = new SceneObject("Curve", curve.Owner);
        var renderer = m_balls.Add<MeshRenderer>();
        renderer.Mesh = Build(curve);
        renderer.Material = new Material();
        renderer.Shadows = ShadowMode.Off;
    }

    public override void OnDisable()
    {
        if (m_balls != null) m_balls.Destroy();
    }

    Mesh Build(BezierCurve curve)
    {
        var mesh = new MeshBuilder();
        var ball = new CapsulePart { Radius = m_debugSphereSize, Color = m_debugSphereColor, Segments = 8 };
        for (int i = 0; i <= m_resolution; i++)
        {
            ball.Position = BezierUtility.Evaluate(curve, i / (float)m_resolution);
            ball.AddTo(mesh);
        }

        return mesh.Build("Curve");
    }
}
