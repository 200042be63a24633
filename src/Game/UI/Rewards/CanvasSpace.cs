using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>
/// Converts positions between canvases. Each may have its own camera or none, so the conversion goes through screen space.
/// </summary>
public static class CanvasSpace
{
    /// <summary>Where the target appears, in the local space of <paramref name="space"/>; without one, in the world.</summary>
    public static Vector3 PositionIn(SceneObject? space, SceneObject target) => PositionIn(space, target, target.Position);

    /// <summary>The same for any world position on the target's canvas.</summary>
    public static Vector3 PositionIn(SceneObject? space, SceneObject target, Vector3 worldPosition)
    {
        if (space == null) return worldPosition;
        if (!space.TryGet(out Rect? rect)) return space.ToLocal(worldPosition);
        rect.TryFromScreen(ToScreen(target, worldPosition), out var point);
        return new Vector3(point, 0);
    }

    /// <summary>Where a world position on the object's canvas is on the screen.</summary>
    public static Vector2 ToScreen(SceneObject onCanvas, Vector3 worldPosition)
    {
        var canvas = Canvas.Of(onCanvas);
        var camera = canvas != null ? canvas.EventCamera : null;
        return (camera != null ? camera.WorldToScreen(worldPosition) : worldPosition).AsVector2();
    }
}
