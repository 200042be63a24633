using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Shows the scene as seen from its object, looking along its z axis.</summary>
public sealed partial class Camera : Component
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

    /// <summary>Cameras with a lower order draw first.</summary>
    [Authored] public int Order { get; set; }

    [Authored] public ClearFlags ClearFlags { get; set; } = ClearFlags.Sky;

    [Authored] public Color BackgroundColor { get; set; } = new(0.2f, 0.3f, 0.5f);

    /// <summary>The layers that the camera sees.</summary>
    [Authored] public LayerMask LayerMask { get; set; } = Layers.All;

    /// <summary>The part of the target that the camera fills, from (0, 0) at the lower left to (1, 1).</summary>
    [Authored] public Area Viewport { get; set; } = new(0, 0, 1, 1);

    /// <summary>How strongly bright parts shine over their surroundings; 0 for interfaces.</summary>
    [Authored] public float Glow { get; set; }

    /// <summary>The render target; null for the window.</summary>
    public RenderTarget? Target { get; set; }

    /// <summary>In units a second, from the last picture to this one.</summary>
    public Vector3 Velocity { get; private set; }

    /// <summary>Running cameras in drawing order.</summary>
    public static ReadOnlySpan<Camera> All
    {
        get
        {
            var cameras = CollectionsMarshal.AsSpan(s_cameras);
            for (int i = 1; i < cameras.Length; i++)
            {
                for (int at = i; at > 0 && cameras[at - 1].Order > cameras[at].Order; at--)
                    (cameras[at - 1], cameras[at]) = (cameras[at], cameras[at - 1]);
            }

            return cameras;
        }
    }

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

    /// <summary>Draws into <see cref="Target"/> at once, also while the camera is off.</summary>
    public void Render() => CameraLoop.DrawNow(this);

    public override void OnEnable() => s_cameras.Add(this);

    public override void OnDisable()
    {
        s_cameras.Remove(this);
        m_lastPosition = null;
    }

    internal void MeasureVelocity()
    {
        var position = Owner.Position;
        Velocity = Time.Delta > 0 && m_lastPosition is { } last ? (position - last) / Time.Delta : Vector3.Zero;
        m_lastPosition = position;
    }
}
