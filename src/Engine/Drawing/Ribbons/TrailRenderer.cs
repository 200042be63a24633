using System.Numerics;
using Engine.Loop;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>A trail along the path that the object has moved. It starts at the object.</summary>
public sealed class TrailRenderer : RibbonRenderer
{
    readonly List<(Vector3 Place, float Time)> m_way = [];
    float m_time;

    /// <summary>Seconds that a point of the trail stays visible.</summary>
    [Authored] public float Lifetime { get; set; } = 0.5f;

    /// <summary>Distance between two points of the trail.</summary>
    [Authored] public float Spacing { get; set; } = 0.1f;

    /// <summary>While off, the trail grows no longer and fades away.</summary>
    [Authored] public bool Emitting { get; set; } = true;

    /// <summary>Ends the object when the trail has faded after a standstill.</summary>
    [Authored] public bool DestroysObject { get; set; }

    protected override int PointCount => m_way.Count + (Emitting ? 1 : 0);

    /// <summary>Clears the trail, as after a teleport.</summary>
    public void Clear() => m_way.Clear();

    public override void OnEnable()
    {
        base.OnEnable();
        Clear();
    }

    public override void OnLateUpdate()
    {
        m_time += Time.Delta;
        var place = Owner.Position;
        if (Emitting && (m_way.Count == 0 || Vector3.Distance(m_way[^1].Place, place) >= Spacing)) m_way.Add((place, m_time));

        int old = 0;
        while (old < m_way.Count && m_time - m_way[old].Time > Lifetime) old++;
        if (old > 0) m_way.RemoveRange(0, old);
        if (DestroysObject && old > 0 && m_way.Count == 0) Owner.Destroy();
    }

    protected override Vector3 PointAt(int index)
    {
        if (Emitting && index == 0) return Owner.Position;
        return m_way[m_way.Count - 1 - (Emitting ? index - 1 : index)].Place;
    }
}
