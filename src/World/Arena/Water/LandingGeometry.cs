using System.Numerics;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>A falling body as a simple shape, which tells where it touches the water first.</summary>
/// <param name="Shape">A cylinder stands along the host's y axis.</param>
/// <param name="Host">The shape lies in its space.</param>
/// <param name="LocalCenter">Of the shape.</param>
/// <param name="HalfExtents">Of the box round the shape.</param>
readonly record struct LandingGeometry(LandingShape Shape, SceneObject? Host, Vector3 LocalCenter, Vector3 HalfExtents)
{
    /// <summary>Points whose heights differ by no more than this touch the water together.</summary>
    public const float ContactBand = 0.08f;

    public static LandingGeometry Resolve(Collider collider, Rigidbody body)
    {
        var beveled = collider.Owner.GetAbove<BeveledBoxCollider>();
        if (beveled != null && Belongs(beveled)) return new(LandingShape.Box, beveled.Owner, default, beveled.Size / 2);
        var can = collider.Owner.GetAbove<CylinderCollider>();
        if (can != null && Belongs(can))
            return new(LandingShape.Cylinder, can.Owner, default, new Vector3(can.Radius, can.Height / 2, can.Radius));
        return collider is BoxCollider box
            ? new(LandingShape.Box, box.Owner, box.Center, box.Size / 2)
            : new(LandingShape.Other, null, default, default);

        bool Belongs(Component shape) => shape.Owner == body.Owner || shape.Owner.IsBelow(body.Owner);
    }

    /// <summary>Whether a whole face hits the water, tilted by at most that many degrees.</summary>
    public bool IsFlatLanding(float maxTilt)
    {
        if (Host == null || maxTilt <= 0) return false;
        float upright = MathF.Abs(Host.Up.Y);
        if (Shape == LandingShape.Box)
            upright = MathF.Max(upright, MathF.Max(MathF.Abs(Host.Right.Y), MathF.Abs(Host.Forward.Y)));
        return MathF.Acos(MathF.Min(1, upright)) * Angles.ToDegrees <= maxTilt;
    }

    public Vector3 FirstContactPoint(Collider collider)
    {
        if (Host == null) return LowestPoint(collider);
        if (Shape == LandingShape.Box) return LowestCornersCentroid(Host, LocalCenter, HalfExtents);
        var slope = new Vector3(Host.LocalToWorld.M12, 0, Host.LocalToWorld.M32);
        var end = new Vector3(0, HalfExtents.Y, 0);
        if (slope.Length() < 0.0001f) return Host.ToWorld(Host.Up.Y < 0 ? end : -end);
        var rim = -Vector3.Normalize(slope) * HalfExtents;
        return Lower(Host.ToWorld(rim + end), Host.ToWorld(rim - end));
    }

    static Vector3 LowestPoint(Collider collider)
    {
        var (place, scale) = (collider.Owner, Vector3.Abs(collider.Owner.LossyScale));
        switch (collider)
        {
            case BoxCollider box:
                return LowestCornersCentroid(place, box.Center, box.Size / 2);
            case SphereCollider sphere:
                return place.ToWorld(sphere.Center) - Vector3.UnitY * sphere.Radius * MathF.Max(
                    scale.X, MathF.Max(scale.Y, scale.Z));
            case CapsuleCollider capsule:
                int axis = (int)capsule.Direction;
                float radius = capsule.Radius * MathF.Max(scale[(axis + 1) % 3], scale[(axis + 2) % 3]);
                var direction = axis == 0 ? place.Right : axis == 1 ? place.Up : place.Forward;
                var reach = direction * MathF.Max(0, scale[axis] * capsule.Height / 2 - radius);
                var under = place.ToWorld(capsule.Center) - Vector3.UnitY * radius;
                return Lower(under + reach, under - reach);
            default:
                var bottom = collider.Bounds.Center with { Y = collider.Bounds.Min.Y };
                var closest = collider.ClosestPoint(bottom - 50 * Vector3.UnitY);
                return MathF.Abs(closest.Y - bottom.Y) <= 0.5f ? closest : bottom;
        }
    }

    /// <summary>A corner of a tilted box; the middle of an edge or a face of a level one.</summary>
    static Vector3 LowestCornersCentroid(SceneObject place, Vector3 center, Vector3 half)
    {
        var box = new Bounds(center - half, center + half);
        float lowest = box.Transform(place.LocalToWorld).Min.Y;
        var (sum, count) = (Vector3.Zero, 0);
        for (int i = 0; i < 8; i++)
        {
            var corner = place.ToWorld(box.Corner(i));
            if (corner.Y - lowest <= ContactBand) (sum, count) = (sum + corner, count + 1);
        }

        return sum / Math.Max(count, 1);
    }

    static Vector3 Lower(Vector3 a, Vector3 b) => MathF.Abs(a.Y - b.Y) <= ContactBand ? (a + b) / 2 : a.Y < b.Y ? a : b;
}

enum LandingShape { None, Box, Cylinder, Other }
