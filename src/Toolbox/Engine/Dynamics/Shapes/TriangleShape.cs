/*
 * Gives the collision engine one flat triangle, with corners in the shape's own space, placed in
 * the body by Turn and then Offset. Support and ray queries bring their input into that space with
 * the transposed turn, work on the raw corners, and turn the result back. The normal follows the
 * winding a, b, c, and decides which side rays can hit.
 */
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>One triangle of a surface.</summary>
sealed class TriangleShape(Collider collider, JVector a, JVector b, JVector c) : ColliderShape(collider)
{
    readonly JVector m_normal = JVector.NormalizeSafe((b - a) % (c - a));

    public override float Thickness => float.PositiveInfinity;

    public override void SupportMap(in JVector direction, out JVector result)
    {
        JVector.TransposedTransform(direction, Turn, out var own);
        float toA = JVector.Dot(own, a), toB = JVector.Dot(own, b), toC = JVector.Dot(own, c);
        // The corner farthest along the direction wins; on a tie a goes before b, and b before c.
        result = toA >= toB && toA >= toC ? a : toB >= toC ? b : c;
        // Moves the corner off the plane towards the side asked for, so the flat triangle gets
        // some thickness.
        result += m_normal * MathF.CopySign(s_skin, JVector.Dot(own, m_normal));
        result = JVector.Transform(result, Turn) + Offset;
    }

    public override void GetCenter(out JVector point) => point = JVector.Transform((a + b + c) * (1 / 3f), Turn) + Offset;

    public override void CalculateBoundingBox(in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        var turn = JMatrix.CreateFromQuaternion(orientation);
        var origin = position + JVector.Transform(Offset, turn);
        // Must follow the origin, because Offset is turned by the body's orientation alone, but
        // the corners by Turn first.
        turn *= Turn;
        var (p, q, r) = (JVector.Transform(a, turn), JVector.Transform(b, turn), JVector.Transform(c, turn));
        var skin = new JVector(ContactSkin);
        box.Min = origin + JVector.Min(p, JVector.Min(q, r)) - skin;
        box.Max = origin + JVector.Max(p, JVector.Max(q, r)) + skin;
    }

    /// <summary>Seen from behind, the triangle isn't there. Its edges belong to it, so no ray slips between two.</summary>
    public override bool LocalRayCast(in JVector origin, in JVector direction, out JVector normal, out float lambda)
    {
        var start = JVector.TransposedTransform(origin - Offset, Turn);
        var way = JVector.TransposedTransform(direction, Turn);
        float fall = -JVector.Dot(way, m_normal);
        // Height above the plane over the fall per unit of lambda: 3 above, falling 1.5, gives 2.
        lambda = JVector.Dot(start - a, m_normal) / fall;
        normal = JVector.Transform(m_normal, Turn);
        // Written as a negation so that NaN is refused too, along with rays that run parallel or
        // come from behind.
        if (!(fall > 1e-9f) || lambda < 0) return false;
        var hit = start + way * lambda;
        return IsLeftOf(a, b, hit) && IsLeftOf(b, c, hit) && IsLeftOf(c, a, hit);
    }

    /// <summary>A surface has no weight.</summary>
    public override void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia) =>
        (volume, center, inertia) = (0, Offset, JSymmetricMatrix.Zero);

    /// <summary>
    /// The product is edge length times distance, so the slack grows with the edge: at length 2 a
    /// point may lie 2e-6 outside.
    /// </summary>
    bool IsLeftOf(in JVector from, in JVector to, in JVector point) =>
        JVector.Dot((to - from) % (point - from), m_normal) >= -1e-6f * (to - from).LengthSquared();
}
