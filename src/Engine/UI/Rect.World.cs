using System.Numerics;
using Engine.Maths;

namespace Engine.UI;

/// <summary>The rectangle's geometry in other coordinate spaces.</summary>
public sealed partial class Rect
{
    /// <summary>Fills four places in the order lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (min, max) = (m_area.Min, m_area.Max);
        corners[0] = Owner.ToWorld(new Vector3(min, 0));
        corners[1] = Owner.ToWorld(new Vector3(min.X, max.Y, 0));
        corners[2] = Owner.ToWorld(new Vector3(max, 0));
        corners[3] = Owner.ToWorld(new Vector3(max.X, min.Y, 0));
    }

    public Vector3 WorldCenter => Owner.ToWorld(new Vector3(m_area.Center, 0));

    /// <summary>
    /// Converts a screen point to the object's local space, through the canvas's camera. False if the rectangle is seen edge-on.
    /// </summary>
    public bool TryFromScreen(Vector2 screenPoint, out Vector2 point)
    {
        var canvas = Canvas.Of(Owner);
        return TryFromRay(canvas != null ? canvas.RayAt(screenPoint) : Canvas.OverlayRayAt(screenPoint), out point);
    }

    /// <summary>Where a ray meets the object's plane.</summary>
    internal bool TryFromRay(in Ray ray, out Vector2 point)
    {
        var toLocal = Owner.WorldToLocal;
        var (start, direction) = (Vector3.Transform(ray.Origin, toLocal), Vector3.TransformNormal(ray.Direction, toLocal));
        if (MathF.Abs(direction.Z) < 1e-6f * direction.Length() || direction == default)
        {
            point = default;
            return false;
        }

        var hit = start - direction * (start.Z / direction.Z);
        point = new Vector2(hit.X, hit.Y);
        return true;
    }

    /// <summary>Where a point of the object's own space appears in the window.</summary>
    public Vector2 ToScreen(Vector2 point)
    {
        var world = Owner.ToWorld(new Vector3(point, 0));
        var canvas = Canvas.Of(Owner);
        var camera = canvas != null ? canvas.EventCamera : null;
        if (camera != null) world = camera.WorldToScreen(world);
        return new Vector2(world.X, world.Y);
    }
}
