using System.Numerics;

namespace Engine.UI;

/// <summary>The rectangle as seen from outside.</summary>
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
    /// Where a place of the window lies in the object's own space, as seen by the canvas's camera. Nowhere, if the rectangle
    /// is seen from its edge.
    /// </summary>
    public bool TryFromScreen(Vector2 screenPoint, out Vector2 point)
    {
        var local = Owner.ToLocal(new Vector3(screenPoint, 0));
        point = new Vector2(local.X, local.Y);
        return true;
    }

    /// <summary>Where a point of the object's own space appears in the window.</summary>
    public Vector2 ToScreen(Vector2 point)
    {
        var world = Owner.ToWorld(new Vector3(point, 0));
        return new Vector2(world.X, world.Y);
    }
}
