using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;

namespace Engine.UI;

/// <summary>A root canvas fills the window, or what its camera shows of it.</summary>
public sealed partial class Canvas
{
    /// <summary>The camera through which the canvas is seen and touched; null for an overlay.</summary>
    public Camera? EventCamera
    {
        get
        {
            var root = Root;
            return root.m_mode == CanvasMode.Camera && root.m_camera != null ? root.m_camera : null;
        }
    }

    /// <summary>The ray through a screen point, for an overlay canvas.</summary>
    internal static Ray OverlayRayAt(Vector2 screenPoint) => new(new Vector3(screenPoint, 0), Vector3.UnitZ);

    /// <summary>The ray through a screen point, for hit tests.</summary>
    internal Ray RayAt(Vector2 screenPoint)
    {
        var camera = EventCamera;
        return camera != null ? camera.ScreenToRay(screenPoint) : OverlayRayAt(screenPoint);
    }

    internal void Fit()
    {
        if (!IsRoot) return;
        var camera = EventCamera;
        var window = camera != null ? camera.PixelRect.Size : Screen.Size;
        var strip = new Vector2(0, window.Y * Screen.BottomStrip);
        window -= strip;
        ScaleFactor = MathF.Min(window.X / m_referenceSize.X, window.Y / m_referenceSize.Y);
        var size = window / ScaleFactor;
        var rect = Rect;
        rect.Pivot = new Vector2(0.5f);
        rect.Size = size;
        if (camera == null)
        {
            Owner.SetPlace(new Vector3(strip + window / 2, 0), Quaternion.Identity);
            Owner.LocalScale = new Vector3(ScaleFactor);
            return;
        }

        var (foot, head) = (
            camera.ViewportToWorld(new Vector3(0.5f, Screen.BottomStrip, m_planeDistance)),
            camera.ViewportToWorld(new Vector3(0.5f, 1, m_planeDistance)));
        Owner.SetPlace((foot + head) / 2, camera.Owner.Rotation);
        Owner.LocalScale = new Vector3(Vector3.Distance(foot, head) / size.Y);
    }
}
