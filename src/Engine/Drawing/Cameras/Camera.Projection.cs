using System.Numerics;
using Engine.Input;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>
/// Conversions between the world, the viewport, from (0, 0) at its lower left to (1, 1), and the screen in pixels. The z of a
/// point on the screen is its distance from the camera, along the view.
/// </summary>
public sealed partial class Camera
{
    /// <summary>The viewport in pixels of the target.</summary>
    public Area PixelRect
    {
        get
        {
            var size = Target is { } target ? new Vector2(target.Width, target.Height) : Screen.Size;
            return new Area(Viewport.Min * size, Viewport.Size * size);
        }
    }

    /// <summary>Width divided by height.</summary>
    public float Aspect => PixelRect is { Height: > 0 } r ? r.Width / r.Height : 1;

    /// <summary>From the world to the camera's own axes.</summary>
    public Matrix4x4 View
    {
        get
        {
            var turn = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(Owner.Rotation));
            turn.Translation = -Vector3.TransformNormal(Owner.Position, turn);
            return turn;
        }
    }

    /// <summary>From the camera's axes to the screen, which spans -1 to 1 in all three directions.</summary>
    public Matrix4x4 Projection
    {
        get
        {
            var (half, range) = (HalfExtent, FarClip - NearClip);
            return Orthographic
                ? new Matrix4x4(
                    1 / half.X, 0, 0, 0,
                    0, 1 / half.Y, 0, 0,
                    0, 0, 2 / range, 0,
                    0, 0, -(FarClip + NearClip) / range, 1)
                : new Matrix4x4(
                    1 / half.X, 0, 0, 0,
                    0, 1 / half.Y, 0, 0,
                    0, 0, (FarClip + NearClip) / range, 1,
                    0, 0, -2 * FarClip * NearClip / range, 0);
        }
    }

    /// <summary>Half the width and height of the view: in units if orthographic, otherwise at distance 1.</summary>
    Vector2 HalfExtent
    {
        get
        {
            float aspect = Aspect;
            float half = Orthographic ? OrthographicSize : MathF.Tan(FieldOfView * Angles.ToRadians / 2);
            if (aspect < MinAspect) half *= MinAspect / aspect;
            return new Vector2(half * aspect, half);
        }
    }

    public float DistanceOf(Vector3 worldPoint) => Vector3.Dot(worldPoint - Owner.Position, Owner.Forward);

    public Vector3 WorldToViewport(Vector3 worldPoint)
    {
        var seen = Vector3.Transform(worldPoint, View);
        var half = HalfExtent * (Orthographic ? 1 : seen.Z);
        return new Vector3(seen.X / half.X / 2 + 0.5f, seen.Y / half.Y / 2 + 0.5f, seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 viewportPoint)
    {
        var half = HalfExtent * (Orthographic ? 1 : viewportPoint.Z);
        var seen = new Vector3((viewportPoint.X * 2 - 1) * half.X, (viewportPoint.Y * 2 - 1) * half.Y, viewportPoint.Z);
        return Vector3.Transform(seen, Owner.Rotation) + Owner.Position;
    }

    public Vector3 WorldToScreen(Vector3 worldPoint) => ViewportToScreen(WorldToViewport(worldPoint));

    public Vector3 ScreenToWorld(Vector3 screenPoint) => ViewportToWorld(ScreenToViewport(screenPoint));

    public Vector3 ViewportToScreen(Vector3 viewportPoint)
    {
        var rect = PixelRect;
        return new Vector3(rect.X + viewportPoint.X * rect.Width, rect.Y + viewportPoint.Y * rect.Height, viewportPoint.Z);
    }

    public Vector3 ScreenToViewport(Vector3 screenPoint)
    {
        var rect = PixelRect;
        return new Vector3((screenPoint.X - rect.X) / rect.Width, (screenPoint.Y - rect.Y) / rect.Height, screenPoint.Z);
    }

    /// <summary>From the near plane away from the camera, through a point of the viewport.</summary>
    public Ray ViewportToRay(Vector2 viewportPoint)
    {
        var start = ViewportToWorld(new Vector3(viewportPoint, NearClip));
        return new Ray(start, Vector3.Normalize(ViewportToWorld(new Vector3(viewportPoint, FarClip)) - start));
    }

    public Ray ScreenToRay(Vector2 screenPoint)
    {
        var point = ScreenToViewport(new Vector3(screenPoint, 0));
        return ViewportToRay(new Vector2(point.X, point.Y));
    }
}
