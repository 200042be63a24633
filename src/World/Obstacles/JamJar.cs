using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>Bursts on the floor, but sinks into sand whole if it fell from no higher than its table.</summary>
public sealed class JamJar : Obstacle
{
    /// <summary>The table height assumed when there is no table.</summary>
    const float DefaultTableTop = 2;

    [Authored] JamJarColor m_color;

    /// <summary>Where the jar last came to rest.</summary>
    Vector3 m_restPosition;

    /// <summary>How high it has been since.</summary>
    float m_peakY;

    /// <summary>From the body's position down to the jar's foot.</summary>
    float m_bottomOffset;

    bool m_tracking;

    public override ObstacleType Type => ObstacleType.JamJar;

    public JamJarColor Color => m_color;

    public override void OnPhysicsStep()
    {
        if (Completed || Body == null || Body.IsKinematic) return;
        if (m_tracking && !Body.IsSleeping)
        {
            m_peakY = MathF.Max(m_peakY, Body.Position.Y);
            return;
        }

        var position = Body.Position;
        if (!m_tracking) m_bottomOffset = MeasureBottomOffset(position);
        (m_restPosition, m_peakY, m_tracking) = (position, position.Y, true);
    }

    public override bool SandKeepsWhole(SandGround sand)
    {
        if (!m_tracking) return sand.KeepsJar(0, 0);
        float top = TableTopNear(m_restPosition) + m_bottomOffset;
        return sand.KeepsJar(m_restPosition.Y - top, m_peakY - top);
    }

    float MeasureBottomOffset(Vector3 position)
    {
        if (RendererRoot == null) return 0;
        float lowest = float.PositiveInfinity;
        foreach (var renderer in RendererRoot.GetAllBelow<MeshRenderer>())
        {
            if (renderer.Shadows != ShadowMode.Only) lowest = MathF.Min(lowest, renderer.Bounds.Min.Y);
        }

        return float.IsFinite(lowest) ? position.Y - lowest : 0;
    }

    /// <summary>The top of the table whose middle is nearest, seen from above.</summary>
    static float TableTopNear(Vector3 point)
    {
        var (top, least) = (DefaultTableTop, float.PositiveInfinity);
        foreach (var platform in Platform.Alive)
        {
            if (platform is not Table table || table.SurfaceRenderer == null) continue;
            var bounds = table.SurfaceRenderer.Bounds;
            var way = bounds.Center - point;
            float distance = way.X * way.X + way.Z * way.Z;
            if (distance < least) (top, least) = (bounds.Max.Y, distance);
        }

        return top;
    }
}

/// <summary>What is in a jar.</summary>
public enum JamJarColor
{
    Blue = 0,
    Pink = 1,
    Yellow = 2,
    Red = 3,
    Orange = 4,
    Purple = 5,
    Green = 6,
}
