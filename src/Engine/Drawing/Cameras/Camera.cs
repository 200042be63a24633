using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Shows the scene as seen from its object, looking along its z axis.</summary>
public sealed class Camera : Component
{
    public const string MainTag = "MainCamera";

    static readonly List<Camera> s_cameras = [];

    Vector3? m_lastPosition;

    [Authored] public float FieldOfView { get; set; } = 60;

    /// <summary>Without perspective: far things are as large as near ones.</summary>
    [Authored] public bool Orthographic { get; set; }

    /// <summary>Half the height of what an orthographic camera shows, in units.</summary>
    [Authored] public float OrthographicSize { get; set; } = 5;

    /// <summary>
    /// The aspect ratio of the narrowest window that the view is made for. A still narrower one shows more above and below, so
    /// that nothing is cut off at the sides. 0 switches that off.
    /// </summary>
    [Authored] public float MinAspect { get; set; }

    [Authored] public float NearClip { get; set; } = 0.3f;

    [Authored] public float FarClip { get; set; } = 1000;

    [Authored] public ClearFlags ClearFlags { get; set; } = ClearFlags.Sky;

    [Authored] public Color BackgroundColor { get; set; } = new(0.2f, 0.3f, 0.5f);

    /// <summary>How strongly bright parts shine over their surroundings; 0 for interfaces.</summary>
    [Authored] public float Glow { get; set; }

    /// <summary>The render target; null for the window.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>In units a second, from the last picture to this one.</summary>
    public Vector3 Velocity { get; private set; }

    /// <summary>Running cameras, in the order in which they were switched on and draw.</summary>
    public static ReadOnlySpan<Camera> All => CollectionsMarshal.AsSpan(s_cameras);

    /// <summary>The first running camera whose object has the tag <see cref="MainTag"/>.</summary>
    public static Camera? Main
    {
        get
        {
            foreach (var camera in s_cameras)
            {
                if (camera.Owner.Tag == MainTag) return camera;
            }

            return null;
        }
    }

    /// <summary>The size of the target, or of the window.</summary>
    public Vector2 Pixels => Target is { } target ? new Vector2(target.Width, target.Height) : Screen.Size;

    /// <summary>Width divided by height.</summary>
    public float Aspect => Pixels is { Y: > 0 } size ? size.X / size.Y : 1;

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

    /// <summary>Draws into <see cref="Target"/> at once, also while the camera is off.</summary>
    public void Render() => CameraLoop.DrawNow(this);

    public override void OnEnable() => s_cameras.Add(this);

    public override void OnDisable()
    {
        s_cameras.Remove(this);
        m_lastPosition = null;
    }

    public float DistanceOf(Vector3 worldPoint) => Vector3.Dot(worldPoint - Owner.Position, Owner.Forward);

    /// <summary>
    /// From (0, 0) at the lower left of the picture to (1, 1). The z of the point is its distance from the camera, along the view.
    /// So it is for points of the screen, which are in pixels.
    /// </summary>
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

    public Vector3 ViewportToScreen(Vector3 viewportPoint) => viewportPoint * new Vector3(Pixels, 1);

    public Vector3 ScreenToViewport(Vector3 screenPoint) => screenPoint / new Vector3(Pixels, 1);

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

    internal void MeasureVelocity()
    {
        var position = Owner.Position;
        Velocity = Time.Delta > 0 && m_lastPosition is { } last ? (position - last) / Time.Delta : Vector3.Zero;
        m_lastPosition = position;
    }
}
