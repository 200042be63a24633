using System.Runtime.InteropServices;

namespace Engine.UI.Lettering;

/// <summary>Breaks a text's elements into lines.</summary>
sealed class LineBreaker
{
    /// <summary>From line to line for letters of normal size.</summary>
    public const float LineHeight = 1.2f;

    /// <summary>Rounding must not push the last letter of a line that was measured to fit onto the next one.</summary>
    const float Tolerance = 0.001f;

    readonly List<TextLine> m_lines = [];

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(m_lines);

    public float Width { get; private set; }

    public float Height { get; private set; }

    /// <summary>A word was wider than the room and had to be cut.</summary>
    public bool HasCutWord { get; private set; }

    /// <param name="room">A line's width as a share of the text's size; infinite if lines end only where the text says.</param>
    public void Break(ReadOnlySpan<TextElement> elements, float room)
    {
        m_lines.Clear();
        (Width, Height, HasCutWord) = (0, 0, false);
        int start = 0;
        while (true)
        {
            int end = FindEnd(elements, start, room + Tolerance);
            Add(elements, start, end);
            if (end >= elements.Length) return;
            start = elements[end].CodePoint == TextElement.LineBreak ? end + 1 : end;
        }
    }

    /// <summary>Breaks again, into as many lines but as narrow as they can be, so that no word is left alone on the last.</summary>
    public void Balance(ReadOnlySpan<TextElement> elements)
    {
        const int Steps = 7;
        int count = m_lines.Count;
        if (count < 2 || HasCutWord) return;
        float low = Width / 2, high = Width;
        for (int i = 0; i < Steps; i++)
        {
            float middle = (low + high) / 2;
            Break(elements, middle);
            if (m_lines.Count == count && !HasCutWord) high = middle;
            else low = middle;
        }

        Break(elements, high);
    }

    /// <summary>Leaves out the lines and letters that reach beyond the room; true if there are any.</summary>
    /// <param name="reserved">Kept free at the end, for dots.</param>
    public bool Cut(ReadOnlySpan<TextElement> elements, float room, float roomHeight, float reserved)
    {
        int count = 0;
        float height = 0;
        while (count < m_lines.Count && (count == 0 || height + m_lines[count].Height <= roomHeight))
            height += m_lines[count++].Height;
        if (count == m_lines.Count && m_lines[^1].Width <= room + Tolerance) return false;

        var last = m_lines[count - 1];
        float width = 0, kept = 0;
        int end = last.Start;
        for (int i = last.Start; i < last.End && width + elements[i].Advance + reserved <= room; i++)
        {
            width += elements[i].Advance;
            if (!elements[i].IsSpace) (end, kept) = (i + 1, width);
        }

        m_lines.RemoveRange(count, m_lines.Count - count);
        m_lines[^1] = last with { End = end, Width = kept + reserved };
        Height = height;
        return true;
    }

    int FindEnd(ReadOnlySpan<TextElement> elements, int start, float room)
    {
        float width = 0;
        int wordEnd = -1;
        for (int i = start; i < elements.Length; i++)
        {
            ref readonly var element = ref elements[i];
            if (element.CodePoint == TextElement.LineBreak) return i;
            width += element.Advance;
            if (width > room && !element.IsSpace && i > start)
            {
                if (wordEnd > start) return wordEnd;
                HasCutWord = true;
                return i;
            }

            if (element.EndsWord) wordEnd = i + 1;
        }

        return elements.Length;
    }

    void Add(ReadOnlySpan<TextElement> elements, int start, int end)
    {
        float width = 0, visibleWidth = 0, scale = 0, height = 0;
        foreach (ref readonly var element in elements[start..end])
        {
            width += element.Advance;
            if (!element.IsSpace) visibleWidth = width;

            // A sign that is enlarged because it is small, such as an infinity sign, needs no taller line.
            float needed = element.Scale <= 1 ? element.Scale : MathF.Max(1, element.Glyph.Ink.Height * element.Scale * 1.2f);
            (scale, height) = (MathF.Max(scale, element.Scale), MathF.Max(height, needed));
        }

        if (start == end) (scale, height) = (1, 1);
        m_lines.Add(new TextLine(start, end, visibleWidth, height * LineHeight, scale));
        Width = MathF.Max(Width, visibleWidth);
        Height += height * LineHeight;
    }
}

/// <summary>A line of a text: its elements, and its lengths as fractions of the font size.</summary>
/// <param name="Width">Without the spaces at its end.</param>
/// <param name="Height">The distance from line to line.</param>
/// <param name="Scale">The scale of its largest characters.</param>
readonly record struct TextLine(int Start, int End, float Width, float Height, float Scale);
