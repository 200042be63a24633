using System.Buffers;
using System.Text;

namespace Foundation;

/// <summary>The low-level output: buffer growth, indentation and escaping.</summary>
public sealed partial class JsonWriter
{
    static readonly SearchValues<char> s_escaped = SearchValues.Create(
        [.. "\"\\", .. Enumerable.Range(0, 0x20).Concat(Enumerable.Range(0x7F, 0x21)).Select(code => (char)code)]);

    /// <summary>The comma after the element before, and the line break before this one.</summary>
    void WriteSeparator()
    {
        if (CurrentContext.NeedsComma) WriteByte(',');
        WriteNewLine(CurrentContext.IndentLevel);
    }

    void WriteNewLine(int indentLevel)
    {
        if (!m_settings.PrettyPrint) return;
        WriteByte('\n');
        int count = indentLevel * m_settings.Indentation;
        if (m_settings.UseTabsForIndentation)
        {
            Fill('\t', count / 4);
            count %= 4;
        }
        Fill(' ', count);
    }

    void WriteString(ReadOnlySpan<char> text)
    {
        WriteByte('"');
        for (int next = text.IndexOfAny(s_escaped); next >= 0; next = text.IndexOfAny(s_escaped))
        {
            WriteCharsAsUtf8(text[..next]);
            WriteEscapedChar(text[next]);
            text = text[(next + 1)..];
        }
        WriteCharsAsUtf8(text);
        WriteByte('"');
    }

    void WriteEscapedChar(char character)
    {
        char letter = character switch
        {
            '\b' => 'b',
            '\t' => 't',
            '\n' => 'n',
            '\f' => 'f',
            '\r' => 'r',
            '"' => '"',
            '\\' => '\\',
            _ => 'u',
        };
        WriteByte('\\');
        WriteByte(letter);
        if (letter != 'u') return;
        EnsureCapacity(4);
        ((int)character).TryFormat(m_buffer.AsSpan(m_position), out int length, "X4");
        m_position += length;
    }

    /// <summary>Half a surrogate pair becomes U+FFFD: one broken name must not stop the whole document being written.</summary>
    void WriteCharsAsUtf8(ReadOnlySpan<char> characters)
    {
        if (characters.IsEmpty) return;
        EnsureCapacity(Encoding.UTF8.GetByteCount(characters));
        m_position += Encoding.UTF8.GetBytes(characters, m_buffer.AsSpan(m_position));
    }

    void WriteByte(char value)
    {
        EnsureCapacity(1);
        m_buffer[m_position++] = (byte)value;
    }

    void Fill(char value, int count)
    {
        EnsureCapacity(count);
        m_buffer.AsSpan(m_position, count).Fill((byte)value);
        m_position += count;
    }

    void EnsureCapacity(int length)
    {
        if (length > m_buffer.Length - m_position) GrowCapacity(length);
    }

    void GrowCapacity(int length)
    {
        int before = m_buffer.Length;
        if (m_resizeBufferMethod == null)
            throw new InvalidOperationException(
                $"JsonWriter: Out of capacity. Requested: {length}, Remaining: {before - m_position}");

        m_buffer = m_resizeBufferMethod(m_buffer, checked(m_position + length));
        if (m_buffer.Length - m_position < length)
            throw new InvalidOperationException(
                $"JsonWriter: Resized, still out of capacity. Requested: {length}, Remaining: {m_buffer.Length - m_position}. "
                + $"Capacity before resize: {before}, Capacity after resize: {m_buffer.Length}");
    }
}
