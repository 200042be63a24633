using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>
/// A line or paragraph of text. Lines are centred on the cap height. Setting an unchanged value costs nothing, so callers may set
/// it in every frame.
/// </summary>
public sealed partial class Text : Graphic, ILayoutSizes
{
    [Authored] string m_text = "";
    TextStyle? m_style;
    TextGradient? m_gradient;
    float m_size;
    float m_minSize;
    Alignment m_alignment = Alignment.MiddleCenter;
    TextOverflow m_overflow;
    bool m_wraps;
    bool m_hasMarkup = true;

    /// <summary>
    /// What is shown: letters, and tags unless <see cref="HasMarkup"/> is off. Written "@key", it reads in the player's language.
    /// </summary>
    public string Value
    {
        get => Shown;
        set
        {
            if (m_text != value) Change(ref m_text, value);
        }
    }

    [Authored]
    public TextStyle? Style
    {
        get => m_style;
        set => Change(ref m_style, value);
    }

    /// <summary>Instead of the style's.</summary>
    [Authored]
    public TextGradient? Gradient
    {
        get => m_gradient;
        set => Change(ref m_gradient, value);
    }

    /// <summary>The height of the font in units, or 0 for the style's. Lettering that may shrink never grows beyond it.</summary>
    [Authored]
    public float Size
    {
        get => m_size;
        set => Change(ref m_size, value);
    }

    /// <summary>A text that has no room shrinks down to this size; 0 keeps it as it is.</summary>
    [Authored]
    public float MinSize
    {
        get => m_minSize;
        set => Change(ref m_minSize, value);
    }

    [Authored]
    public Alignment Alignment
    {
        get => m_alignment;
        set => Change(ref m_alignment, value);
    }

    [Authored]
    public TextOverflow Overflow
    {
        get => m_overflow;
        set => Change(ref m_overflow, value);
    }

    /// <summary>Long lines go on in the next one.</summary>
    [Authored]
    public bool Wraps
    {
        get => m_wraps;
        set => Change(ref m_wraps, value);
    }

    /// <summary>Off for names and messages that others wrote: they are shown letter by letter.</summary>
    [Authored]
    public bool HasMarkup
    {
        get => m_hasMarkup;
        set => Change(ref m_hasMarkup, value);
    }

    protected override Color OwnColor => m_style != null ? m_style.Color : base.OwnColor;

    float FullSize => m_size > 0 ? m_size : m_style != null ? m_style.Size : 0;

    public override void OnRectChanged() => SetLayoutDirty();

    LayoutSizes ILayoutSizes.GetSizes(Axis axis)
    {
        if (axis == Axis.Horizontal) return new LayoutSizes(0, PreferredWidth);
        return new LayoutSizes(0, Measure(m_wraps ? Rect.Width : float.PositiveInfinity).Y);
    }

    void Change<T>(ref T field, T value)
    {
        ThrowIfDead();
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        m_isParsed = false;
        SetLayoutDirty();
        Layouts.SetDirty(Owner);
    }
}

/// <summary>What happens to text that doesn't fit.</summary>
public enum TextOverflow
{
    /// <summary>Letters reach beyond the rectangle.</summary>
    Visible,

    /// <summary>What doesn't fit is left out, and three dots say so.</summary>
    Ellipsis,

    /// <summary>What doesn't fit is left out.</summary>
    Hidden,
}
