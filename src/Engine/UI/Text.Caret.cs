using System.Numerics;
using Engine.Maths;
using Engine.UI.Lettering;

namespace Engine.UI;

/// <summary>Caret positions, for text input. Letters and breaks are counted from the start.</summary>
public sealed partial class Text
{
    readonly List<ShownLine> m_shownLines = [];

    /// <summary>A box of no width and the height of the line, before a letter or behind the last one.</summary>
    internal Area CaretAt(int element)
    {
        var line = LineOf(element);
        return BoxOf(line, element, element);
    }

    /// <summary>The gap between two letters that is nearest to a point.</summary>
    internal int ElementAt(Vector2 point)
    {
        if (!m_isLaidOut) Rebuild();
        if (m_shownLines.Count == 0) return 0;
        var nearest = m_shownLines[0];
        foreach (var line in m_shownLines)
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
    internal void AddBoxes(int from, int to, List<Area> into)
    {
        if (!m_isLaidOut) Rebuild();
        foreach (var line in m_shownLines)
        {
            if (from < line.End && to > line.Start) into.Add(BoxOf(line, Math.Max(from, line.Start), Math.Min(to, line.End)));
        }
    }

    ShownLine LineOf(int element)
    {
        if (!m_isLaidOut) Rebuild();
        if (m_shownLines.Count == 0) return MakeEmptyLine();
        int at = m_shownLines.Count - 1;
        while (at > 0 && m_shownLines[at].Start > element) at--;
        return m_shownLines[at];
    }

    /// <summary>Where the first letter will stand.</summary>
    ShownLine MakeEmptyLine()
    {
        var area = Rect.Area;
        var start = area.At(new Vector2(Horizontal(m_alignment) + 1, Vertical(m_alignment) + 1) / 2);
        float height = m_style != null ? m_style.LineHeight * FullSize : 0;
        return new ShownLine(0, 0, start.X, start.Y - Vertical(m_alignment) * height / 2, height);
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

    /// <param name="Middle">Half way up the capitals.</param>
    readonly record struct ShownLine(int Start, int End, float Left, float Middle, float Height);
}
