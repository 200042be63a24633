using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine.Dynamics;

/// <summary>Two colliders in contact, as one pair however many shapes they consist of.</summary>
sealed class ContactPair
{
    public const int MaxPoints = 4;

    PointBuffer m_points;

    public Collider A { get; private set; } = null!;

    public Collider B { get; private set; } = null!;

    /// <summary>The number of shape pairs in contact.</summary>
    public int Touches { get; set; }

    public bool IsReported { get; set; }

    /// <summary>The pair has been removed; lists that still hold it skip it.</summary>
    public bool IsOver { get; set; }

    /// <summary>The step in which the last piece lost contact; -1 while they touch.</summary>
    public int PartedAt { get; set; }

    /// <summary>B's velocity relative to A.</summary>
    public Vector3 RelativeVelocity { get; set; }

    /// <summary>The impulse on B.</summary>
    public Vector3 Impulse { get; set; }

    public int PointCount { get; private set; }

    /// <summary>The normals point from A to B.</summary>
    public ReadOnlySpan<ContactPoint> Points => ((ReadOnlySpan<ContactPoint>)m_points)[..PointCount];

    public void Begin(Collider a, Collider b)
    {
        (A, B, Touches, IsReported, IsOver, PartedAt) = (a, b, 0, false, false, -1);
        ClearImpact();
    }

    public void ClearImpact() => (RelativeVelocity, Impulse, PointCount) = (default, default, 0);

    public void AddPoint(Vector3 position, Vector3 normal)
    {
        if (PointCount < MaxPoints) m_points[PointCount++] = new ContactPoint(position, normal);
    }

    [InlineArray(MaxPoints)]
    struct PointBuffer
    {
        ContactPoint m_first;
    }
}
