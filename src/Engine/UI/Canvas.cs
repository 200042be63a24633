using System.Numerics;
using Engine.Drawing;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// The surface on which the graphics below its object are drawn. A root canvas fits itself to the window, so that
/// <see cref="ReferenceSize"/> is always seen whole; a nested canvas is an ordinary part of its parent, and can have its own
/// sorting order.
/// </summary>
[ExecutionOrder(-20_000)]
public sealed class Canvas : Component, IParentChanged
{
    Sheet? m_sheet;

    /// <summary>
    /// The canvas hangs in front of it, and is drawn among the world's sprites and effects. Without one it is an overlay: it lies over
    /// everything else, and one world unit is one pixel of the window.
    /// </summary>
    [Authored] public Camera? Camera { get; set { if (Set(ref field, value)) Refit(); } }

    /// <summary>How far in front of the camera the canvas hangs, in world units.</summary>
    [Authored] public float PlaneDistance { get; set { if (Set(ref field, value)) Refit(); } } = 100;

    /// <summary>The width and height, in units, for which the screens are laid out. Windows of another shape show more.</summary>
    [Authored] public Vector2 ReferenceSize { get; set { if (Set(ref field, value)) Refit(); } } = new(1080, 1920);

    /// <summary>On a canvas below another one: its <see cref="Order"/> counts instead of its place in the tree.</summary>
    [Authored] public bool OverrideSorting { get; set { if (Set(ref field, value)) Refit(); } }

    /// <summary>Compared before <see cref="Order"/>.</summary>
    [Authored] public int SortingLayer { get; set { if (Set(ref field, value)) Refit(); } }

    /// <summary>Higher ones are drawn later, over the others.</summary>
    [Authored] public int Order { get; set { if (Set(ref field, value)) Refit(); } }

    public Rect Rect
    {
        get
        {
            var rect = Rect.Of(Owner);
            return rect != null ? rect : Owner.Add<Rect>();
        }
    }

    /// <summary>The topmost canvas above this one, or this one.</summary>
    public Canvas Root
    {
        get
        {
            var root = this;
            for (var above = Above; above != null; above = above.Above) root = above;
            return root;
        }
    }

    public bool IsRoot => Above == null;

    /// <summary>Pixels per unit.</summary>
    public float ScaleFactor { get; private set; } = 1;

    /// <summary>The camera through which the canvas is seen and touched; null for an overlay.</summary>
    public Camera? EventCamera
    {
        get
        {
            var root = Root;
            return root.Camera != null ? root.Camera : null;
        }
    }

    internal Sheet Sheet => m_sheet ??= new Sheet(this);

    Canvas? Above => Of(Owner.Parent);

    /// <summary>The nearest canvas at or above an object, switched on or not.</summary>
    public static Canvas? Of(SceneObject? o) => o == null ? null : o.GetAbove<Canvas>(includeInactive: true);

    public override void OnCreate() => Fit();

    public override void OnEnable()
    {
        Canvases.Add(this);
        Canvases.Reorder();
        Fit();
    }

    public override void OnDisable()
    {
        Canvases.Remove(this);
        Canvases.Reorder();
    }

    public override void OnDestroy() => m_sheet?.Release();

    /// <summary>
    /// A screen that is built outside of any canvas and parented later must not have its inner canvases fitted to the window.
    /// </summary>
    void IParentChanged.OnParentChanged()
    {
        if (IsRunning) Fit();
    }

    /// <summary>The ray through a screen point, for an overlay canvas.</summary>
    internal static Ray OverlayRayAt(Vector2 screenPoint) => new(new Vector3(screenPoint, 0), Vector3.UnitZ);

    /// <summary>The ray through a screen point, for hit tests.</summary>
    internal Ray RayAt(Vector2 screenPoint)
    {
        var camera = EventCamera;
        return camera != null ? camera.ScreenToRay(screenPoint) : OverlayRayAt(screenPoint);
    }

    /// <summary>A root canvas fills the window, or its camera's picture.</summary>
    internal void Fit()
    {
        if (!IsRoot) return;
        var camera = EventCamera;
        var window = camera != null ? camera.Pixels : Screen.Size;
        var strip = new Vector2(0, window.Y * Screen.BottomStrip);
        window -= strip;
        ScaleFactor = MathF.Min(window.X / ReferenceSize.X, window.Y / ReferenceSize.Y);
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
            camera.ViewportToWorld(new Vector3(0.5f, Screen.BottomStrip, PlaneDistance)),
            camera.ViewportToWorld(new Vector3(0.5f, 1, PlaneDistance)));
        Owner.SetPlace((foot + head) / 2, camera.Owner.Rotation);
        Owner.LocalScale = new Vector3(Vector3.Distance(foot, head) / size.Y);
    }

    void Refit()
    {
        if (!IsRunning) return;
        Canvases.Reorder();
        Fit();
    }
}
