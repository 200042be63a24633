using System.Numerics;
using Engine.Languages;
using Engine.Logging;
using Engine.Maths;
using Engine.Objects;
using Engine.UI.Layout;
using Engine.UI.Lettering;
using Engine.UI.Painting;

namespace Engine.UI;

/// <summary>
/// A line or paragraph of text. Lines are centred on the cap height. Setting an unchanged value costs nothing, so callers may set
/// it in every frame. Effects may move and colour single <see cref="Characters"/>.
/// </summary>
public sealed class Text : Graphic, ILayoutSizes
{
    static readonly List<Text> s_pending = [];

    [Authored] string m_text = "";
    TextStyle? m_style;
    readonly TextLayout m_layout;
    bool m_isLaidOut;
    bool m_isRebuilding;

    public Text() => m_layout = new TextLayout(this);

    /// <summary>Raised after a text's characters were laid out again, which discards changes to their vertices.</summary>
    public static event Action<Text>? Rebuilt;

    /// <summary>
    /// What is shown: letters, and tags unless <see cref="HasMarkup"/> is off. Written "@key", it reads in the player's language.
    /// </summary>
    public string Value
    {
        get => IsKey && Localization.TryGet(m_text[1..], out var entry) ? entry.Text : m_text;
        set
        {
            if (Set(ref m_text, value)) SetContentDirty();
        }
    }

    [Authored] public TextStyle? Style { get => m_style; set { if (Set(ref m_style, value)) SetContentDirty(); } }

    /// <summary>Instead of the style's.</summary>
    [Authored] public TextGradient? Gradient { get; set { if (Set(ref field, value)) SetContentDirty(); } }

    /// <summary>The height of the font in units, or 0 for the style's. Lettering that may shrink never grows beyond it.</summary>
    [Authored] public float Size { get; set { if (Set(ref field, value)) SetContentDirty(); } }

    /// <summary>A text that has no room shrinks down to this size; 0 keeps it as it is.</summary>
    [Authored] public float MinSize { get; set { if (Set(ref field, value)) SetContentDirty(); } }

    [Authored] public Alignment Alignment { get; set { if (Set(ref field, value)) SetContentDirty(); } } = Alignment.MiddleCenter;

    [Authored] public TextOverflow Overflow { get; set { if (Set(ref field, value)) SetContentDirty(); } }

    /// <summary>Long lines go on in the next one.</summary>
    [Authored] public bool Wraps { get; set { if (Set(ref field, value)) SetContentDirty(); } }

    /// <summary>Off for names and messages that others wrote: they are shown letter by letter.</summary>
    [Authored] public bool HasMarkup { get; set { if (Set(ref field, value)) SetContentDirty(); } } = true;

    /// <summary>
    /// Letters and spaces in order. Vertices and colours may be changed in place; <see cref="ApplyVertices"/> shows them.
    /// </summary>
    public Span<TextCharacter> Characters => Layout.Characters;

    /// <summary>Something was changed that doesn't show yet.</summary>
    public bool HasPendingChanges => !m_isLaidOut;

    /// <summary>The width of the text on a single line, at its full size.</summary>
    public float PreferredWidth => Measure(float.PositiveInfinity).X;

    /// <summary>The height of the text at its full size, with lines as wide as the rectangle if it wraps.</summary>
    public float PreferredHeight => Measure(Wraps ? Rect.Width : float.PositiveInfinity).Y;

    /// <inheritdoc cref="TextLayout.ShownSize"/>
    public float ShownSize => m_layout.ShownSize;

    public int LineCount => m_layout.LineCount;

    /// <inheritdoc cref="TextLayout.IsCut"/>
    public bool IsCut => m_layout.IsCut;

    /// <inheritdoc cref="TextLayout.RunsOver"/>
    public bool RunsOver => m_layout.RunsOver;

    /// <summary>What the visible letters cover, in the object's own space.</summary>
    public Area Bounds
    {
        get
        {
            Area? bounds = null;
            foreach (ref readonly var character in Characters)
            {
                if (character.IsVisible) bounds = bounds is { } known ? known.With(character.Area) : character.Area;
            }

            return bounds ?? default;
        }
    }

    protected override Color OwnColor => m_style != null ? m_style.Color : base.OwnColor;

    /// <summary>The height of the font before any shrinking.</summary>
    internal float FullSize => Size > 0 ? Size : m_style != null ? m_style.Size : 0;

    /// <summary>Brought up to date first.</summary>
    internal TextLayout Layout
    {
        get
        {
            if (!m_isLaidOut) Rebuild();
            return m_layout;
        }
    }

    /// <summary>The text is a key, and follows the player's language.</summary>
    bool IsKey => HasMarkup && m_text.StartsWith('@');

    /// <inheritdoc cref="TextLayout.Measure"/>
    public Vector2 Measure(float maxWidth) => m_layout.Measure(maxWidth);

    /// <summary>Puts all characters in their places again. Works on an inactive object, too.</summary>
    public void Rebuild()
    {
        if (m_isRebuilding) return;
        m_isRebuilding = true;
        try
        {
            m_layout.Update();
            ResetVertices();
            m_isLaidOut = true;
            Listeners.Notify(Rebuilt, this);
        }
        catch (Exception e) { EngineLog.CallbackFailed(this, nameof(Rebuild), e); }
        finally { m_isRebuilding = false; }

        SetDirty();
    }

    /// <summary>Shows the changed vertices and colours of <see cref="Characters"/>.</summary>
    public void ApplyVertices() => SetDirty();

    /// <summary>Takes back all changes of vertices and colours.</summary>
    public void ResetVertices()
    {
        foreach (ref var character in m_layout.Characters)
        {
            var (min, max) = (character.Area.Min, character.Area.Max);
            character.Vertices[0] = new Vector3(min, 0);
            character.Vertices[1] = new Vector3(min.X, max.Y, 0);
            character.Vertices[2] = new Vector3(max, 0);
            character.Vertices[3] = new Vector3(max.X, min.Y, 0);
        }

        ResetColors();
    }

    public override void OnEnable()
    {
        base.OnEnable();
        if (!m_isLaidOut) s_pending.Add(this);
    }

    public override void OnRectChanged() => SetLayoutDirty();

    LayoutSizes ILayoutSizes.GetSizes(Axis axis) =>
        axis == Axis.Horizontal ? new LayoutSizes(0, PreferredWidth) : new LayoutSizes(0, PreferredHeight);

    /// <summary>Rebuilds changed texts, so that listeners can add their effects before the drawing.</summary>
    internal static void UpdatePending()
    {
        for (int i = 0; i < s_pending.Count; i++)
        {
            var text = s_pending[i];
            if (!text.m_isLaidOut && text.IsActiveAndEnabled) text.Rebuild();
        }

        s_pending.Clear();
    }

    internal static void ChangeLanguage(Locale locale)
    {
        foreach (var text in Scenes.FindComponents<Text>(includeInactive: true))
        {
            if (text.IsKey) text.SetContentDirty();
        }
    }

    internal static void Reset()
    {
        Rebuilt = null;
        s_pending.Clear();
    }

    protected override void Draw(QuadList quads)
    {
        var layout = Layout;
        if (m_style != null) new TextPainter(quads, layout, m_style, Color).Draw();
    }

    protected override void OnColorChanged()
    {
        if (m_isLaidOut) ResetColors();
        base.OnColorChanged();
    }

    /// <summary>The text has another size, too, so whatever lays it out must look at it.</summary>
    void SetContentDirty()
    {
        m_layout.Forget();
        SetLayoutDirty();
        Layouts.SetDirty(Owner);
    }

    void SetLayoutDirty()
    {
        if (m_isLaidOut && IsActiveAndEnabled) s_pending.Add(this);
        m_isLaidOut = false;
        SetDirty();
    }

    void ResetColors()
    {
        if (m_style == null) return;
        var gradient = Gradient != null ? Gradient : m_style.Gradient;
        float capHeight = m_style.Font.CapHeight;
        foreach (ref var character in m_layout.Characters)
        {
            ref readonly var element = ref m_layout.ElementOf(character);
            var color = element.Color is { } own ? own.WithAlpha(own.A * Color.A) : Color;
            if (gradient == null)
            {
                for (int i = 0; i < 4; i++) character.Colors[i] = color.ToRgba32();
                continue;
            }

            float height = capHeight * character.Size;
            character.Colors[0] = character.Colors[3] = ColorAt(character.Area.Y - character.Baseline);
            character.Colors[1] = character.Colors[2] = ColorAt(character.Area.Max.Y - character.Baseline);

            uint ColorAt(float y) => (color * Color.Lerp(gradient.Bottom, gradient.Top, y / height)).ToRgba32();
        }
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
