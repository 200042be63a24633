using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;
using Engine.UI.Layout;

namespace Engine.UI.Lettering;

/// <summary>
/// The layout of a text: reads the markup, finds a font size that fits, breaks lines and positions each character. It also knows
/// where a caret stands; letters and breaks are counted from the start.
/// </summary>
sealed class TextLayout(Text text)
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
    readonly List<ShownLine> m_lines = [];
    TextCharacter[] m_characters = [];
    int m_characterCount;
    TextElement m_dots;
    bool m_isRead;

    public Span<TextCharacter> Characters => m_characters.AsSpan(0, m_characterCount);

    /// <summary>The size at which the letters are shown, after shrinking.</summary>
    public float ShownSize { get; private set; }

    public int LineCount => m_lines.Count;

    /// <summary>Letters were left out, or a word was broken in two, for want of room.</summary>
    public bool IsCut { get; private set; }

    /// <summary>A line is wider than the rectangle, or the lines from the first capitals to the last baseline are higher.</summary>
    public bool RunsOver { get; private set; }

    Span<TextElement> Elements => CollectionsMarshal.AsSpan(m_elements);

    /// <summary>The text was changed: its markup must be read again.</summary>
    public void Forget() => m_isRead = false;

    /// <summary>How much room the text takes at its full size if lines may be so wide.</summary>
    public Vector2 Measure(float maxWidth)
    {
        var style = text.Style;
        if (style == null) return default;
        ReadMarkup(style);
        m_breaker.Break(Elements, maxWidth / text.FullSize);
        return new Vector2(m_breaker.Width, m_breaker.Height) * text.FullSize;
    }

    /// <summary>Places all characters within the text's rectangle.</summary>
    public void Update()
    {
        m_characterCount = 0;
        IsCut = RunsOver = false;
        m_lines.Clear();
        var style = text.Style;
        if (style == null) return;
        ReadMarkup(style);
        if (m_elements.Count == 0) return;
        var area = text.Rect.Area;
        var alignment = text.Alignment;
        ShownSize = FindSize(area.Size);
        BreakFor(area.Width, ShownSize);
        if (text.Wraps && Horizontal(alignment) == 0) m_breaker.Balance(Elements);
        bool isShortened = CutOverflow(style, area.Size), needsDots = isShortened && text.Overflow == TextOverflow.Ellipsis;
        IsCut = isShortened || m_breaker.HasCutWord;
        RunsOver = !isShortened && ReachesBeyond(style, area.Size);
        if (m_characters.Length <= m_elements.Count)
            m_characters = new TextCharacter[m_elements.Count + m_elements.Count / 2 + 1];

        int lineCount = m_breaker.Lines.Length;
        float height = m_breaker.Height * ShownSize;
        float top = Vertical(alignment) switch { > 0 => area.Max.Y, 0 => area.Center.Y + height / 2, _ => area.Y + height };
        for (int i = 0; i < lineCount; i++)
        {
            var line = m_breaker.Lines[i];
            float lineHeight = line.Height * ShownSize;
            float baseline = top - (lineHeight + style.Font.CapHeight * line.Scale * ShownSize) / 2;
            float room = area.Width - line.Width * ShownSize;
            float left = area.X + Horizontal(alignment) switch { < 0 => 0, 0 => room / 2, _ => room };
            m_lines.Add(new ShownLine(line.Start, line.End, left, top - lineHeight / 2, lineHeight));
            for (int k = line.Start; k < line.End; k++) Place(Elements[k], k, i, ref left, baseline);
            if (needsDots && i == lineCount - 1) Place(m_dots, DotsElement, i, ref left, baseline);
            top -= lineHeight;
        }
    }

    /// <summary>What the markup says about a character.</summary>
    public ref readonly TextElement ElementOf(in TextCharacter character)
    {
        if (character.Element == DotsElement) return ref m_dots;
        return ref Elements[character.Element];
    }

    /// <summary>A box of no width and the height of the line, before a letter or behind the last one.</summary>
    public Area CaretAt(int element) => BoxOf(LineOf(element), element, element);

    /// <summary>The gap between two letters that is nearest to a point.</summary>
    public int ElementAt(Vector2 point)
    {
        if (m_lines.Count == 0) return 0;
        var nearest = m_lines[0];
        foreach (var line in m_lines)
        {
            if (MathF.Abs(line.Middle - point.Y) < MathF.Abs(nearest.Middle - point.Y)) nearest = line;
        }

        float left = nearest.Left;
        for (int i = nearest.Start; i < nearest.End; i++)
        {
            float width = Elements[i].Advance * ShownSize;
            if (point.X < left + width / 2) return i;
            left += width;
        }

        // Behind the last letter of a line that was wrapped, the next line begins.
        bool isWrapped = nearest.End < m_elements.Count && Elements[nearest.End].CodePoint != TextElement.LineBreak;
        return isWrapped ? nearest.End - 1 : nearest.End;
    }

    /// <summary>Adds a box for each line of a stretch of letters.</summary>
    public void AddBoxes(int from, int to, List<Area> into)
    {
        foreach (var line in m_lines)
        {
            if (from < line.End && to > line.Start) into.Add(BoxOf(line, Math.Max(from, line.Start), Math.Min(to, line.End)));
        }
    }

    void ReadMarkup(TextStyle style)
    {
        if (m_isRead) return;
        m_isRead = true;
        s_markup.Read(text.Value, style, text.HasMarkup, m_elements);
    }

    void BreakFor(float width, float size) =>
        m_breaker.Break(Elements, text.Wraps ? width / size : float.PositiveInfinity);

    float FindSize(Vector2 room)
    {
        float full = text.FullSize, least = text.MinSize;
        if (least <= 0 || least >= full || Fits(full)) return full;
        if (!text.Wraps)
        {
            float fitting = MathF.Min(room.X / m_breaker.Width, room.Y / Height);
            return Math.Clamp(fitting, least, full);
        }

        float low = least, high = full;
        for (int i = 0; i < SizeSteps; i++)
        {
            float middle = (low + high) / 2;
            if (Fits(middle)) low = middle;
            else high = middle;
        }

        return low;

        bool Fits(float size)
        {
            BreakFor(room.X, size);
            return !m_breaker.HasCutWord && m_breaker.Width * size <= room.X + 0.01f && Height * size <= room.Y + 0.01f;
        }
    }

    /// <summary>The room between the lines counts, that above the first and below the last one doesn't.</summary>
    float Height => m_breaker.Height - LineBreaker.LineHeight + SingleLineHeight;

    bool ReachesBeyond(TextStyle style, Vector2 room)
    {
        const float Tolerance = 1;
        float height = m_breaker.Height - LineBreaker.LineHeight + style.Font.CapHeight;
        return m_breaker.Width * ShownSize > room.X + Tolerance || height * ShownSize > room.Y + Tolerance;
    }

    /// <summary>Leaves out what has no room if it mustn't reach beyond the rectangle; true if there was any.</summary>
    bool CutOverflow(TextStyle style, Vector2 room)
    {
        if (text.Overflow == TextOverflow.Visible) return false;
        bool hasDots = text.Overflow == TextOverflow.Ellipsis;
        if (hasDots) m_dots = s_markup.MakeLetter('\u2026', style);
        var (width, height) = (room.X / ShownSize, room.Y / ShownSize + LineBreaker.LineHeight - SingleLineHeight);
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
            CodePoint = element.CodePoint,
            IsVisible = element.IsVisible,
            Line = line,
            Baseline = baseline,
            Area = new Area(origin + ink.Min * size, ink.Size * size),
            Element = index,
            Size = size,
        };
    }

    ShownLine LineOf(int element)
    {
        if (m_lines.Count == 0) return MakeEmptyLine();
        int at = m_lines.Count - 1;
        while (at > 0 && m_lines[at].Start > element) at--;
        return m_lines[at];
    }

    /// <summary>Where the first letter will stand.</summary>
    ShownLine MakeEmptyLine()
    {
        var alignment = text.Alignment;
        var start = text.Rect.Area.At(new Vector2(Horizontal(alignment) + 1, Vertical(alignment) + 1) / 2);
        float height = LineBreaker.LineHeight * text.FullSize;
        return new ShownLine(0, 0, start.X, start.Y - Vertical(alignment) * height / 2, height);
    }

    Area BoxOf(in ShownLine line, int from, int to)
    {
        float left = line.Left, width = 0;
        for (int i = line.Start; i < to; i++)
        {
            if (i < from) left += Elements[i].Advance * ShownSize;
            else width += Elements[i].Advance * ShownSize;
        }

        return new Area(left, line.Middle - line.Height / 2, width, line.Height);
    }

    /// <summary>-1 is left, 0 the middle, 1 right.</summary>
    static int Horizontal(Alignment alignment) => (int)alignment % 3 - 1;

    /// <summary>1 is the top, 0 the middle, -1 the bottom.</summary>
    static int Vertical(Alignment alignment) => 1 - (int)alignment / 3;

    /// <param name="Middle">Half way up the capitals.</param>
    readonly record struct ShownLine(int Start, int End, float Left, float Middle, float Height);
}
