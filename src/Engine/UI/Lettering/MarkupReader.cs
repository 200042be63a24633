using System.Globalization;
using System.Text;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI.Fonts;

namespace Engine.UI.Lettering;

/// <summary>
/// Turns a text with tags into its elements: <c>color</c> (or just <c>#FF6A00</c>), <c>size</c> in units or percent,
/// <c>gradient</c>, <c>mspace</c>, <c>s</c>, <c>sprite</c>, <c>br</c> and <c>noparse</c>. What looks like a tag but isn't one
/// is shown as written.
/// </summary>
sealed class MarkupReader
{
    /// <summary>An icon's height, and the gap on both sides.</summary>
    const float IconSize = 1.1f, IconGap = 0.06f;

    readonly Stack<MarkupState> m_outer = new();
    readonly Stack<string> m_open = new();
    List<TextElement> m_elements = null!;
    TextStyle m_style = null!;
    MarkupState m_state;
    Font m_font = null!;
    float m_size;
    bool m_isPlain;

    /// <param name="size">The text's size, against which sizes in units are taken.</param>
    public void Read(string text, TextStyle style, float size, bool hasMarkup, List<TextElement> into)
    {
        (m_elements, m_style, m_size, m_isPlain) = (into, style, size, !hasMarkup);
        m_state = new MarkupState { Scale = 1 };
        m_outer.Clear();
        m_open.Clear();
        into.Clear();
        m_font = style.Font;
        if (style.Fallback != null && LacksLetter(text)) m_font = style.Fallback;
        for (int i = 0; i < text.Length;)
        {
            if (text[i] == '<' && TryReadTag(text, ref i)) continue;
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out int length);
            i += length;
            if (rune.Value != '\r') m_elements.Add(MakeLetter(rune.Value));
        }
    }

    /// <summary>A letter by itself, in the style's font if it has it.</summary>
    public TextElement MakeLetter(int codePoint, TextStyle style)
    {
        (m_style, m_font, m_state) = (
            style,
            style.Fallback != null && !style.Font.Has(codePoint) ? style.Fallback : style.Font,
            new MarkupState { Scale = 1 });
        return MakeLetter(codePoint);
    }

    bool LacksLetter(string text)
    {
        foreach (var rune in text.EnumerateRunes())
        {
            if (rune.Value > ' ' && !m_font.Has(rune.Value)) return true;
        }

        return false;
    }

    TextElement MakeLetter(int codePoint)
    {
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
            Gradient = m_state.Gradient,
            IsStruck = m_state.IsStruck,
        };
        if (m_state.FixedAdvance > 0 && codePoint != TextElement.LineBreak)
            (element.Advance, element.Indent) = (m_state.FixedAdvance, (m_state.FixedAdvance - advance) / 2);
        return element;
    }

    bool TryReadTag(string text, ref int at)
    {
        int end = text.IndexOf('>', at);
        if (end < 0 || m_isPlain && m_open.Count == 0) return false;
        var tag = text.AsSpan(at + 1, end - at - 1);
        bool isClosing = tag.StartsWith('/');
        if (m_isPlain && !(isClosing && tag[1..].SequenceEqual("noparse"))) return false;
        if (isClosing ? !Close(tag[1..]) : !Open(tag)) return false;
        at = end + 1;
        return true;
    }

    bool Open(ReadOnlySpan<char> tag)
    {
        int equals = tag.IndexOf('=');
        var name = equals < 0 ? tag : tag[..equals];
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
        var before = m_state;
        switch (name)
        {
            case "br":
                m_elements.Add(MakeLetter(TextElement.LineBreak));
                return true;
            case "sprite":
                return AddIcon(value);
            case "color":
                if (!TryReadColor(value, out var color)) return false;
                m_state.Color = color;
                break;
            case ['#', ..]:
                if (!Color.TryParse(name, out color)) return false;
                m_state.Color = color;
                name = "color";
                break;
            case "size":
                if (!TryReadLength(value, out float size)) return false;
                m_state.Scale = size;
                break;
            case "mspace":
                if (!TryReadLength(value, out m_state.FixedAdvance)) return false;
                break;
            case "gradient":
                var gradient = Assets.Find<TextGradient>($"text/{value}");
                if (gradient == null) return false;
                m_state.Gradient = gradient;
                break;
            case "s":
                m_state.IsStruck = true;
                break;
            case "noparse":
                m_isPlain = true;
                break;
            default:
                return false;
        }

        m_outer.Push(before);
        m_open.Push(name.ToString());
        return true;
    }

    /// <summary>Ends the tag that was opened last; one that was never opened is no tag.</summary>
    bool Close(ReadOnlySpan<char> name)
    {
        if (m_open.Count == 0 || (name.Length > 0 && !name.SequenceEqual(m_open.Peek()))) return false;
        if (m_open.Pop() == "noparse") m_isPlain = false;
        m_state = m_outer.Pop();
        return true;
    }

    bool AddIcon(ReadOnlySpan<char> name)
    {
        var sprite = Assets.Find<Sprite>(name.Contains('/') ? $"art/{name}" : $"art/icons/{name}");
        if (sprite == null) return false;
        float width = IconSize * sprite.DesignSize.X / sprite.DesignSize.Y;
        m_elements.Add(new TextElement
        {
            Icon = sprite,
            Scale = m_state.Scale,
            Glyph = new Glyph(
                width, new Area(IconGap, (m_font.Metrics.CapHeight - IconSize) / 2, width, IconSize), default, default),
            Advance = (width + IconGap * 2) * m_state.Scale,
        });
        return true;
    }

    /// <summary>"150%", "1.5em" or "48", as a share of the text's size.</summary>
    bool TryReadLength(ReadOnlySpan<char> text, out float share)
    {
        bool isPercent = text.EndsWith('%'), isShare = text.EndsWith("em");
        var number = isPercent ? text[..^1] : isShare ? text[..^2] : text;
        if (!float.TryParse(number, CultureInfo.InvariantCulture, out share)) return false;
        if (isPercent) share /= 100;
        else if (!isShare) share /= m_size;
        return share > 0;
    }

    static bool TryReadColor(ReadOnlySpan<char> text, out Color color) =>
        Color.TryParse(text, out color) || Content.Palette.TryRead(text.ToString(), out color);
}

/// <summary>The style that the tags parsed so far give to the following characters.</summary>
struct MarkupState
{
    public float Scale;
    public Color? Color;
    public TextGradient? Gradient;

    /// <summary>All letters stand this far apart, or 0.</summary>
    public float FixedAdvance;

    public bool IsStruck;
}
