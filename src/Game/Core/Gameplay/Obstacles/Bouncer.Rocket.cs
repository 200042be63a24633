using System.Numerics;

namespace Core.Gameplay;

/// <summary>Tells a rocket ahead of time that its path leads into the bouncer's side.</summary>
public sealed partial class Bouncer
{
    /// <param name="from">Where the rocket is.</param>
    /// <param name="direction">A unit vector.</param>
    /// <param name="length">The length of the next segment of its path.</param>
    /// <param name="roundRadius">Of the rocket.</param>
    /// <param name="lookAhead">How much further to look.</param>
    public bool PiercingRoundMeetsBody(Vector3 from, Vector3 direction, float length, float roundRadius, float lookAhead)
    {
        if (m_settings == null || Completed) return false;
        if (!SurfaceAlong(from, direction, length + lookAhead, roundRadius, out float height)) return false;
        float scale = MathF.Max(MathF.Abs(Owner.LossyScale.Y), 1e-4f);
        return MathF.Abs(height) <= Size.Y / 2 + (roundRadius + lookAhead) / scale;
    }

    /// <summary>The bouncer is treated as an upright cylinder.</summary>
    /// <param name="height">Where the path reaches the side, above the bouncer's middle.</param>
    bool SurfaceAlong(Vector3 from, Vector3 direction, float reach, float roundRadius, out float height)
    {
        Vector3 start = Owner.ToLocal(from), way = Owner.VectorToLocal(direction);
        height = start.Y;
        var (flatStart, flatWay) = (new Vector2(start.X, start.Z), new Vector2(way.X, way.Z));
        float a = flatWay.LengthSquared();
        if (a < 1e-8f) return false;
        var scale = Vector3.Abs(Owner.LossyScale);
        float width = MathF.Max(scale.X, scale.Z);
        float radius = MathF.Min(Size.X, Size.Z) / 2 + roundRadius / (width > 1e-4f ? width : 1);
        float outside = flatStart.LengthSquared() - radius * radius;
        if (outside <= 0) return true;
        float b = Vector2.Dot(flatStart, flatWay), discriminant = b * b - a * outside;
        if (discriminant < 0) return false;
        float distance = (-b - MathF.Sqrt(discriminant)) / a;
        height += way.Y * distance;
        return distance >= 0 && distance <= reach;
    }
}
