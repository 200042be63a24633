using System.Numerics;
using Engine.Drawing;
using Engine.Logging;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>Anything that is drawn on a canvas: it fills its object's rectangle and may catch touches.</summary>
public abstract class Graphic : Component, IRectChanged
{
    [Authored] Color? m_color;
    Area? m_areaWhenDisabled;
    readonly QuadList m_quads = new();
    bool m_isDirty = true;
    Rect? m_rect;

    public Color Color
    {
        get => m_color ?? OwnColor;
        set
        {
            if (Set(ref m_color, value)) OnColorChanged();
        }
    }

    /// <summary>Whether touches end here or fall through to what lies behind.</summary>
    [Authored]
    public bool CatchesTouches { get; set; } = true;

    /// <summary>How far beyond the rectangle touches still count: left, top, right, bottom. Negative values shrink it.</summary>
    [Authored]
    public Vector4 TouchPadding { get; set; }

    /// <summary>Hides the graphic, which goes on being laid out, animated and touched.</summary>
    public bool IsCulled { get; set { if (Set(ref field, value)) Repaint(); } }

    /// <summary>An opacity of its own that leaves <see cref="Color"/> alone.</summary>
    public float RenderedAlpha { get; set { if (Set(ref field, value)) Repaint(); } } = 1;

    /// <summary>Which side of the nearest mask above shows the graphic.</summary>
    [Authored] public MaskSide MaskSide { get; set { if (Set(ref field, value)) Repaint(); } }

    /// <summary>
    /// A surface of its own instead of the plain one. Its shader builds on canvas.glsl. Neighbours with the same material
    /// are drawn together.
    /// </summary>
    [Authored] public Material? Material { get; set { if (Set(ref field, value)) Repaint(); } }

    public Rect Rect
    {
        get
        {
            if (m_rect != null) return m_rect;
            m_rect = Rect.Of(Owner);
            return m_rect != null ? m_rect : m_rect = Owner.Add<Rect>();
        }
    }

    /// <summary>The nearest canvas above; without one the graphic isn't drawn.</summary>
    public Canvas? Canvas => Canvas.Of(Owner);

    /// <summary>The default colour, until another one is set.</summary>
    protected virtual Color OwnColor => Color.White;

    /// <summary>A colour was set explicitly, even if it is white.</summary>
    internal bool HasColor => m_color != null;

    /// <summary>Null until the graphic is drawn, and again once it is disabled.</summary>
    internal Sheet? Sheet { get; set; }

    /// <summary>What was drawn of the graphic last, before any changes since.</summary>
    internal QuadList Shown => m_quads;

    /// <summary>What the graphic looks like now.</summary>
    internal QuadList Quads
    {
        get
        {
            if (!m_isDirty) return m_quads;
            m_quads.Clear();
            try { Draw(m_quads); }
            catch (Exception e) { EngineLog.CallbackFailed(this, nameof(Draw), e); }
            m_isDirty = false;
            return m_quads;
        }
    }

    /// <summary>Marks the graphic to be rebuilt before the next draw.</summary>
    public void SetDirty()
    {
        m_isDirty = true;
        Repaint();
    }

    /// <summary>Whether a touch at a place of the window meets the graphic, were nothing in front of it.</summary>
    public bool IsHit(Vector2 screenPoint) => Rect.TryFromScreen(screenPoint, out var point) && Covers(point);

    /// <inheritdoc cref="IsHit(Vector2)"/>
    internal bool IsHit(in Ray ray) => Rect.TryFromRay(ray, out var point) && Covers(point);

    public override void OnEnable()
    {
        // A disabled graphic isn't notified of changes to its rectangle, and the window may have been resized meanwhile.
        if (m_areaWhenDisabled is { } area && area != Rect.Area) OnRectChanged();
        Canvases.Reorder();
    }

    public override void OnDisable()
    {
        if (m_rect != null) m_areaWhenDisabled = m_rect.Area;
        Sheet = null;
        Canvases.Reorder();
    }

    public virtual void OnRectChanged() => SetDirty();

    internal override void OnMoved() => Repaint();

    protected virtual void OnColorChanged() => SetDirty();

    /// <summary>Makes the graphic's quads, within <see cref="Rect"/>'s area. Without any, it only catches touches.</summary>
    protected virtual void Draw(QuadList quads) { }

    /// <summary>Whether a point in the object's own space belongs to the touchable area.</summary>
    bool Covers(Vector2 point)
    {
        var area = Rect.Area;
        return point.X >= area.X - TouchPadding.X && point.Y >= area.Y - TouchPadding.W
            && point.X < area.Max.X + TouchPadding.Z && point.Y < area.Max.Y + TouchPadding.Y;
    }

    /// <summary>Marks the graphic for repainting with the same quads, after a move or an opacity change.</summary>
    void Repaint()
    {
        if (Sheet != null) Sheet.NeedsPaint = true;
    }
}
