using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.UI.Layout;
using Engine.UI.Lettering;

namespace Engine.UI;

/// <summary>Layout: parses the markup, finds a font size that fits, breaks lines and positions each character.</summary>
public sealed partial class Text
{
    /// <summary>How often the range of sizes is halved while looking for one that fits a wrapped text.</summary>
    const int SizeSteps = 7;

    /// <summary>The height that letters really cover within a line of their own.</summary>
    const float SingleLineHeight = 0.9f;

    /// <summary>The dots for what was left out stand for no element of the text.</summary>
    const int DotsElement = -1;

    static readonly MarkupReader s_markup = new();

    readonly List<TextElement> m_elements = [];
    readonly LineBreaker m_breaker = new();
    TextCharacter[] m_characters = [];
    int m_characterCount;
    TextElement m_dots;
    bool m_isParsed;
    bool m_isLaidOut;

    /// <summary>The width of the text on a single line, at its full size.</summary>
    public float PreferredWidth => Measure(float.PositiveInfinity).X;

    /// <summary>The height of the text at its full size, with lines as wide as the rectangle if it wraps.</summary>
    public float PreferredHeight => Measure(m_wraps ? Rect.Width : float.PositiveInfinity).Y;

    /// <summary>The size at which the letters are shown, after shrinking.</summary>
    public float ShownSize { get; private set; }

    public int LineCount { get; private set; }

    /// <summary>Letters were left out, or a word was broken in two, for want of room.</summary>
    public bool IsCut { get; private set; }

    /// <summary>A line is wider than the rectangle, or the lines from the first capitals to the last baseline are higher.</summary>
    public bool RunsOver { get; private set; }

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

    /// <summary>How much room the text takes at its full size if lines may be so wide.</summary>
    public Vector2 Measure(float maxWidth)
    {
        if (m_style == null) return default;
        Parse();
        m_breaker.Break(Elements, maxWidth / FullSize, m_style.LineHeight);
        return new Vector2(m_breaker.Width, m_breaker.Height) * FullSize;
    }

    Span<TextElement> Elements => CollectionsMarshal.AsSpan(m_elements);

    void Parse()
    {
        if (m_isParsed || m_style == null) return;
        m_isParsed = true;
        s_markup.Read(Shown, m_style, FullSize, m_hasMarkup, m_elements);
    }

    void LayOut()
    {
        m_characterCount = LineCount = 0;
        IsCut = RunsOver = false;
        m_shownLines.Clear();
        Parse();
        if (m_style == null || m_elements.Count == 0) return;
        var area = Rect.Area;
        ShownSize = FindSize(m_style, area.Size);
        BreakFor(m_style, area.Width, ShownSize);
        if (m_wraps && Horizontal(m_alignment) == 0) m_breaker.Balance(Elements, m_style.LineHeight);
        bool isShortened = CutOverflow(m_style, area.Size), needsDots = isShortened && m_overflow == TextOverflow.Ellipsis;
        IsCut = isShortened || m_breaker.HasCutWord;
        RunsOver = !isShortened && ReachesBeyond(m_style, area.Size);
        LineCount = m_breaker.Lines.Length;
        if (m_characters.Length <= m_elements.Count)
            m_characters = new TextCharacter[m_elements.Count + m_elements.Count / 2 + 1];

        float height = m_breaker.Height * ShownSize;
        float top = Vertical(m_alignment) switch { > 0 => area.Max.Y, 0 => area.Center.Y + height / 2, _ => area.Y + height };
        for (int i = 0; i < LineCount; i++)
        {
            var line = m_breaker.Lines[i];
            float lineHeight = line.Height * ShownSize;
            float baseline = top - (lineHeight + m_style.Font.Metrics.CapHeight * line.Scale * ShownSize) / 2;
            float room = area.Width - line.Width * ShownSize;
            float left = area.X + Horizontal(m_alignment) switch { < 0 => 0, 0 => room / 2, _ => room };
            m_shownLines.Add(new ShownLine(line.Start, line.End, left, top - lineHeight / 2, lineHeight));
            for (int k = line.Start; k < line.End; k++) Place(Elements[k], k, i, ref left, baseline);
            if (needsDots && i == LineCount - 1) Place(m_dots, DotsElement, i, ref left, baseline);
            top -= lineHeight;
        }
    }

    void BreakFor(TextStyle style, float width, float size) =>
        m_breaker.Break(Elements, m_wraps ? width / size : float.PositiveInfinity, style.LineHeight);

    float FindSize(TextStyle style, Vector2 room)
    {
        float full = FullSize;
        if (m_minSize <= 0 || m_minSize >= full || Fits(full)) return full;
        if (!m_wraps)
        {
            float fitting = MathF.Min(room.X / m_breaker.Width, room.Y / HeightOf(style));
            return Math.Clamp(fitting, m_minSize, full);
        }

        float low = m_minSize, high = full;
        for (int i = 0; i < SizeSteps; i++)
        {
            float middle = (low + high) / 2;
            if (Fits(middle)) low = middle;
            else high = middle;
        }

        return low;

        bool Fits(float size)
        {
            BreakFor(style, room.X, size);
            return !m_breaker.HasCutWord && m_breaker.Width * size <= room.X + 0.01f && HeightOf(style) * size <= room.Y + 0.01f;
        }
    }

    /// <summary>The room between the lines counts, that above the first and below the last one doesn't.</summary>
    float HeightOf(TextStyle style) => m_breaker.Height - MathF.Max(style.LineHeight - SingleLineHeight, 0);

    bool ReachesBeyond(TextStyle style, Vector2 room)
    {
        const float Tolerance = 1;
        float height = m_breaker.Height - style.LineHeight + style.Font.Metrics.CapHeight;
        return m_breaker.Width * ShownSize > room.X + Tolerance || height * ShownSize > room.Y + Tolerance;
    }

    /// <summary>Leaves out what has no room if it mustn't reach beyond the rectangle; true if there was any.</summary>
    bool CutOverflow(TextStyle style, Vector2 room)
    {
        if (m_overflow == TextOverflow.Visible) return false;
        bool hasDots = m_overflow == TextOverflow.Ellipsis;
        if (hasDots) m_dots = s_markup.MakeLetter('\u2026', style);
        var (width, height) = (room.X / ShownSize, room.Y / ShownSize + style.LineHeight - SingleLineHeight);
        return m_breaker.Cut(Elements, width, height, hasDots ? m_dots.Advance : 0);
    }

    void Place(in TextElement element, int index, int line, ref float left, float baseline)
    {
        float size = ShownSize * element.Scale;
        var ink = element.Glyph.Ink;
        var origin = new Vector2(left + element.Indent * ShownSize, baseline);
        left += element.Advance * ShownSize;
        m_characters[m_characterCount++] = new TextCharacter
        {
            CodePoint = element.Icon == null ? element.CodePoint : 0,
            Icon = element.Icon,
            IsVisible = element.IsVisible,
            Line = line,
            Baseline = baseline,
            Area = new Area(origin + ink.Min * size, ink.Size * size),
            Element = index,
            Size = size,
        };
    }

    ref readonly TextElement ElementOf(in TextCharacter character)
    {
        if (character.Element == DotsElement) return ref m_dots;
        return ref Elements[character.Element];
    }

    /// <summary>-1 is left, 0 the middle, 1 right.</summary>
    static int Horizontal(Alignment alignment) => (int)alignment % 3 - 1;

    /// <summary>1 is the top, 0 the middle, -1 the bottom.</summary>
    static int Vertical(Alignment alignment) => 1 - (int)alignment / 3;
}
