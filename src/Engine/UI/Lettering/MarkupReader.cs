/*
 * Walks through the text once and adds one element per character, styled by the state that the
 * open tags have left. An accepted opening tag saves the state before changing it, and the
 * matching closing tag brings it back. A rejected tag changes nothing, so its characters are read
 * as letters. The font is chosen once for the whole text. Read resets all fields first, so one
 * reader can serve many texts in turn, but not at the same time.
 */
using System.Globalization;
using System.Text;
using Engine.Maths;
using Engine.UI.Fonts;

namespace Engine.UI.Lettering;

/// <summary>
/// Turns a text with tags into its elements: <c>color</c> (or just <c>#FF6A00</c>), <c>size</c> and <c>mspace</c>. What looks like a
/// tag but isn't one is shown as written.
/// </summary>
sealed class MarkupReader
{
    /// <summary>
    /// The states to return to, one for each name in m_open; both stacks are pushed and popped
    /// together.
    /// </summary>
    readonly Stack<MarkupState> m_outer = new();
    readonly Stack<string> m_open = new();
    List<TextElement> m_elements = null!;
    MarkupState m_state;
    Font m_font = null!;

    public void Read(string text, TextStyle style, bool hasMarkup, List<TextElement> into)
    {
        m_elements = into;
        m_state = new MarkupState { Scale = 1 };
        m_outer.Clear();
        m_open.Clear();
        into.Clear();
        m_font = style.Font;
        // One missing letter switches the whole text to the fallback, so that fonts don't mix
        // within it.
        if (style.Fallback != null && LacksLetter(text)) m_font = style.Fallback;
        for (int i = 0; i < text.Length;)
        {
            // On success the index already stands behind the tag; otherwise the '<' becomes a
            // letter and reading goes on with the next character.
            if (hasMarkup && text[i] == '<' && TryReadTag(text, ref i)) continue;
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out int length);
            i += length;
            // A carriage return yields no element, so "\r\n" gives just the one for "\n".
            if (rune.Value != '\r') m_elements.Add(MakeLetter(rune.Value));
        }
    }

    /// <summary>A letter by itself, in the style's font if it has it.</summary>
    public TextElement MakeLetter(int codePoint, TextStyle style)
    {
        m_font = style.Fallback != null && !style.Font.Has(codePoint) ? style.Fallback : style.Font;
        // Tags left open by an earlier Read must not style this letter.
        m_state = new MarkupState { Scale = 1 };
        return MakeLetter(codePoint);
    }

    bool LacksLetter(string text)
    {
        foreach (var rune in text.EnumerateRunes())
        {
            // Spaces and control characters don't count as missing. The characters of tags are
            // checked like the rest.
            if (rune.Value > ' ' && !m_font.Has(rune.Value)) return true;
        }

        return false;
    }

    TextElement MakeLetter(int codePoint)
    {
        // Line breaks and zero-width spaces need no glyph. Tabs and no-break spaces borrow that of
        // the space but keep their own code point, so later steps can tell them apart.
        var glyph = codePoint is TextElement.LineBreak or '\u200B' ? default
            : m_font[codePoint is '\t' or '\u00A0' ? ' ' : codePoint];
        float advance = glyph.Advance * m_state.Scale;
        var element = new TextElement
        {
            CodePoint = codePoint,
            Glyph = glyph,
            Scale = m_state.Scale,
            Advance = advance,
            Color = m_state.Color,
        };
        // Centers the glyph in its fixed width: an advance of 0.4 in 0.6 is indented by 0.1. The
        // fixed width isn't multiplied by the scale.
        if (m_state.FixedAdvance > 0 && codePoint != TextElement.LineBreak)
            (element.Advance, element.Indent) = (m_state.FixedAdvance, (m_state.FixedAdvance - advance) / 2);
        return element;
    }

    bool TryReadTag(string text, ref int at)
    {
        // In "a < b <size=2em>" the first '<' reaches to the only '>' and is rejected as a tag;
        // the second is then tried by itself.
        int end = text.IndexOf('>', at);
        if (end < 0) return false;
        var tag = text.AsSpan(at + 1, end - at - 1);
        if (tag.StartsWith('/') ? !Close(tag[1..]) : !Open(tag)) return false;
        at = end + 1;
        return true;
    }

    bool Open(ReadOnlySpan<char> tag)
    {
        int equals = tag.IndexOf('=');
        var name = equals < 0 ? tag : tag[..equals];
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
        if (name.StartsWith('#'))
        {
            value = name;
            // The short form counts as "color" from here on, so "</color>" ends it.
            name = "color";
        }

        var before = m_state;
        switch (name)
        {
            case "color" when TryReadColor(value, out var color):
                m_state.Color = color;
                break;
            case "size" when TryReadShare(value, out float scale):
                // Replaces the outer scale instead of multiplying it: 50% inside 200% gives 0.5.
                m_state.Scale = scale;
                break;
            case "mspace" when TryReadShare(value, out float advance):
                m_state.FixedAdvance = advance;
                break;
            default:
                return false;
        }

        // Saved only once the tag is accepted, so that a rejected one leaves no entry behind.
        m_outer.Push(before);
        m_open.Push(name.ToString());
        return true;
    }

    /// <summary>Ends the tag that was opened last; one that was never opened is no tag.</summary>
    bool Close(ReadOnlySpan<char> name)
    {
        // "</>" ends whichever tag is innermost. A name must match that tag, so "</size>" is shown
        // as written while a color inside it is still open.
        if (m_open.Count == 0 || (name.Length > 0 && !name.SequenceEqual(m_open.Peek()))) return false;
        m_open.Pop();
        m_state = m_outer.Pop();
        return true;
    }

    /// <summary>"150%" or "1.5em" of the text's size.</summary>
    static bool TryReadShare(ReadOnlySpan<char> text, out float share)
    {
        share = 0;
        bool isPercent = text.EndsWith('%');
        if (!isPercent && !text.EndsWith("em")) return false;
        if (!float.TryParse(text[..^(isPercent ? 1 : 2)], CultureInfo.InvariantCulture, out share)) return false;
        if (isPercent) share /= 100;
        // Zero and negative shares make the tag invalid, which leaves 0 free to mean that no fixed
        // advance is set.
        return share > 0;
    }

    static bool TryReadColor(ReadOnlySpan<char> text, out Color color) =>
        Color.TryParse(text, out color) || Content.Palette.TryRead(text.ToString(), out color);
}

/// <summary>The style that the tags parsed so far give to the following characters.</summary>
struct MarkupState
{
    /// <summary>
    /// Has to start at 1, since the default of 0 would give letters no width.
    /// </summary>
    public float Scale;
    /// <summary>
    /// Null while no color tag is open; the element then carries no color of its own.
    /// </summary>
    public Color? Color;

    /// <summary>All letters stand this far apart, or 0.</summary>
    public float FixedAdvance;
}
