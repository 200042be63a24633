using System.Globalization;
using System.Text;

namespace Engine.UI.Widgets;

/// <summary>The state of a text being edited: caret, selection, and what may be typed. It does no rendering.</summary>
public sealed class TextEditor
{
    string m_text = "";

    public string Text
    {
        get => m_text;
        set
        {
            m_text = value;
            (Caret, Anchor) = (Math.Min(Caret, value.Length), Math.Min(Anchor, value.Length));
        }
    }

    /// <summary>Where the next character goes, counted in characters from the start.</summary>
    public int Caret { get; private set; }

    /// <summary>The other end of the selection; at the caret if nothing is selected.</summary>
    public int Anchor { get; private set; }

    public int SelectionStart => Math.Min(Caret, Anchor);

    public int SelectionEnd => Math.Max(Caret, Anchor);

    public bool HasSelection => Caret != Anchor;

    public string SelectedText => m_text[SelectionStart..SelectionEnd];

    /// <summary>0 for any length.</summary>
    public int MaxLength { get; set; }

    public bool IsMultiLine { get; set; }

    /// <summary>Filters every character that is typed or pasted; refused ones are dropped.</summary>
    public Func<char, bool>? Accepts { get; set; }

    /// <summary>Called with the characters of one input that <see cref="Accepts"/> refused.</summary>
    public Action<string>? Refused { get; set; }

    /// <summary>Puts text in place of the selection, as much of it as is allowed and fits.</summary>
    public void Insert(string text)
    {
        StringBuilder accepted = new(), refused = new();
        int room = MaxLength > 0 ? MaxLength - (m_text.Length - (SelectionEnd - SelectionStart)) : int.MaxValue;
        for (int at = 0, length; at < text.Length; at += length)
        {
            // What the player sees as one character is taken whole or not at all.
            length = StringInfo.GetNextTextElementLength(text, at);
            string element = Clean(text.Substring(at, length));
            if (element.Length == 0) continue;
            if (!IsAccepted(element))
            {
                refused.Append(element);
                continue;
            }

            if (accepted.Length + element.Length > room) break;
            accepted.Append(element);
        }

        if (accepted.Length > 0) Replace(SelectionStart, SelectionEnd, accepted.ToString());
        if (refused.Length > 0) Refused?.Invoke(refused.ToString());
    }

    /// <summary>Deletes the selection, or else one character or word before the caret (-1) or after it (1).</summary>
    public void Delete(int direction, bool wholeWord = false)
    {
        if (!HasSelection) Move(direction, wholeWord, select: true);
        Replace(SelectionStart, SelectionEnd, "");
    }

    /// <summary>Takes the caret a character or word back (-1) or on (1).</summary>
    public void Move(int direction, bool wholeWord = false, bool select = false)
    {
        if (HasSelection && !select && !wholeWord) MoveTo(direction < 0 ? SelectionStart : SelectionEnd);
        else MoveTo(wholeWord ? NextWord(direction) : Next(direction), select);
    }

    public void MoveTo(int index, bool select = false)
    {
        Caret = Math.Clamp(index, 0, m_text.Length);
        if (!select) Anchor = Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, m_text.Length);

    /// <summary>The word around the caret.</summary>
    public void SelectWord()
    {
        int start = Caret, end = Caret;
        while (start > 0 && !char.IsWhiteSpace(m_text[start - 1])) start--;
        while (end < m_text.Length && !char.IsWhiteSpace(m_text[end])) end++;
        (Anchor, Caret) = (start, end);
    }

    void Replace(int start, int end, string text)
    {
        m_text = string.Concat(m_text.AsSpan(0, start), text, m_text.AsSpan(end));
        Anchor = Caret = start + text.Length;
    }

    string Clean(string element)
    {
        if (element is "\n" or "\r\n" or "\r") return IsMultiLine ? "\n" : " ";
        if (element == "\t") return " ";
        return char.IsControl(element[0]) ? "" : element;
    }

    bool IsAccepted(string element)
    {
        if (Accepts == null) return true;
        foreach (char c in element)
        {
            if (!Accepts(c)) return false;
        }

        return true;
    }

    int Next(int direction)
    {
        if (direction > 0) return Caret < m_text.Length ? Caret + StringInfo.GetNextTextElementLength(m_text, Caret) : Caret;
        int before = 0;
        for (int at = 0; at < Caret; at += StringInfo.GetNextTextElementLength(m_text, at)) before = at;
        return before;
    }

    /// <summary>The start of the word before, or of the one after.</summary>
    int NextWord(int direction)
    {
        int at = Caret;
        if (direction > 0)
        {
            while (at < m_text.Length && !char.IsWhiteSpace(m_text[at])) at++;
            while (at < m_text.Length && char.IsWhiteSpace(m_text[at])) at++;
            return at;
        }

        while (at > 0 && char.IsWhiteSpace(m_text[at - 1])) at--;
        while (at > 0 && !char.IsWhiteSpace(m_text[at - 1])) at--;
        return at;
    }
}
