using System.Numerics;

namespace Core.Gameplay;

/// <summary>What the rope looks like as one smooth tube.</summary>
public sealed partial class Rope
{
    public int NodeCount
    {
        get
        {
            int count = 0;
            foreach (var segment in m_segments)
            {
                if (segment != null) count++;
            }

            return count == 0 ? 0 : VisualExtensionNodeCount + count + 1;
        }
    }

    public bool IsResting
    {
        get
        {
            foreach (var segment in m_segments)
            {
                if (segment != null && !segment.Body.IsSleeping) return false;
            }

            return true;
        }
    }

    int VisualExtensionNodeCount =>
        m_visualExtensionA <= 0 || m_endA == null || m_ends[0].DynamicBody != null || m_ends[0].Body == null
            ? 0
            : Math.Max(1, (int)MathF.Ceiling(m_visualExtensionA / MathF.Max(m_builtSegmentLength, LeastGap)));

    public void GetRopeNodesWorld(List<Vector3> into)
    {
        into.Clear();
        if (m_segments.Count == 0) return;
        var start = StartPoint();
        int extension = VisualExtensionNodeCount;
        for (int i = extension; i > 0; i--) into.Add(start + m_endA!.Up * (m_visualExtensionA / extension * i));
        into.Add(start);
        foreach (var segment in m_segments)
        {
            if (segment != null) into.Add(segment.Owner.ToWorld(s_lowerEnd));
        }
    }

    public void SetRodRenderersVisible(bool visible)
    {
        foreach (var segment in m_segments)
        {
            if (segment != null) segment.Renderer.Enabled = visible;
        }
    }

    Vector3 StartPoint()
    {
        if (m_ends[0].Body != null) return AttachPointWorld(0);
        var first = m_segments.Find(static segment => segment != null);
        return first != null ? first.Owner.ToWorld(s_upperEnd) : Owner.Position;
    }
}
