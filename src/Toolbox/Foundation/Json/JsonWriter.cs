using System.Buffers;
using System.Text;

namespace Foundation;

/// <summary>
/// Writes JSON as UTF-8 straight into the caller's buffer, without allocating per token. It places commas and indentation and
/// refuses tokens that don't belong where they are written. Numbers, booleans and null are written as raw text.
/// </summary>
public sealed class JsonWriter
{
    static readonly SearchValues<char> s_escaped = SearchValues.Create(
        [.. "\"\\", .. Enumerable.Range(0, 0x20).Concat(Enumerable.Range(0x7F, 0x21)).Select(code => (char)code)]);

    readonly JsonWriterSettings m_settings;
    readonly JsonWriterContext[] m_contextStack;
    byte[] m_buffer = [];
    int m_position;
    ResizeBufferDelegate? m_resizeBufferMethod;
    int m_depth;

    public JsonWriter(JsonWriterSettings settings)
    {
        m_settings = settings;
        m_contextStack = new JsonWriterContext[settings.MaxDepth];
        PushContext(JsonWriterContextType.Root, 0);
    }

    ref JsonWriterContext CurrentContext => ref m_contextStack[m_depth - 1];

    /// <summary>Forgets the buffer and whatever is still open.</summary>
    public void Reset()
    {
        m_depth = 0;
        m_position = 0;
        m_buffer = [];
        m_resizeBufferMethod = null;
        PushContext(JsonWriterContextType.Root, 0);
    }

    /// <summary>Starts at the buffer's beginning. What is open stays open: <see cref="Reset"/> first after a failure.</summary>
    public void SetBuffer(byte[] buffer, ResizeBufferDelegate? resizeBufferMethod = null)
    {
        m_buffer = buffer;
        m_position = 0;
        m_resizeBufferMethod = resizeBufferMethod;
    }

    /// <summary>The bytes written so far, in the caller's buffer.</summary>
    public ReadOnlySpan<byte> GetResultSpan() => m_buffer.AsSpan(0, m_position);

    public override string ToString() => Encoding.UTF8.GetString(GetResultSpan());

    public void WriteStartObject() => StartContainer(JsonWriterContextType.Object, '{');

    public void WriteStartArray() => StartContainer(JsonWriterContextType.Array, '[');

    public void WriteEndObject() => EndContainer(JsonWriterContextType.Object, '}');

    public void WriteEndArray() => EndContainer(JsonWriterContextType.Array, ']');

    public void WritePropertyName(ReadOnlySpan<char> key)
    {
        if (CurrentContext.ContextType != JsonWriterContextType.Object)
            throw new InvalidOperationException("JsonWriter: Writing key outside of an object.");
        WriteSeparator();
        WriteString(key);
        WriteByte(':');
        if (m_settings.PrettyPrint) WriteByte(' ');
        CurrentContext.NeedsComma = false;
        PushContext(JsonWriterContextType.Property, CurrentContext.IndentLevel);
    }

    public void WriteValue(ReadOnlySpan<char> text)
    {
        if (CurrentContext.ContextType == JsonWriterContextType.Array) WriteSeparator();
        else if (CurrentContext.ContextType != JsonWriterContextType.Property)
            throw new InvalidOperationException("JsonWriter: Writing value not allowed here.");
        WriteString(text);
        CompleteValueWrite();
    }

    /// <summary>Appends raw text; the caller is responsible for commas and validity.</summary>
    public void WriteRaw(ReadOnlySpan<char> text) => WriteCharsAsUtf8(text);

    public void WriteRaw(StringBuilder text)
    {
        foreach (var chunk in text.GetChunks()) WriteCharsAsUtf8(chunk.Span);
    }

    void StartContainer(JsonWriterContextType type, char bracket)
    {
        var context = CurrentContext.ContextType;
        if (context is not (JsonWriterContextType.Root or JsonWriterContextType.Array or JsonWriterContextType.Property))
            throw new InvalidOperationException(type == JsonWriterContextType.Object
                ? "JsonWriter: Cannot begin an object here."
                : "JsonWriter: Cannot begin an array here.");
        WriteSeparator();
        WriteByte(bracket);
        CurrentContext.NeedsComma = false;
        PushContext(type, CurrentContext.IndentLevel + 1);
    }

    void EndContainer(JsonWriterContextType type, char bracket)
    {
        if (PopContext().ContextType != type)
            throw new InvalidOperationException(type == JsonWriterContextType.Object
                ? "JsonWriter: Mismatched call to EndObject."
                : "JsonWriter: Mismatched call to EndArray.");
        WriteNewLine(CurrentContext.IndentLevel);
        WriteByte(bracket);
        CompleteValueWrite();
    }

    /// <summary>A value after a property name ends the property, too.</summary>
    void CompleteValueWrite()
    {
        if (CurrentContext.ContextType == JsonWriterContextType.Property) PopContext();
        if (CurrentContext.ContextType != JsonWriterContextType.Root) CurrentContext.NeedsComma = true;
    }

    void PushContext(JsonWriterContextType type, int indentLevel)
    {
        if (m_depth == m_contextStack.Length) throw new InvalidOperationException("JsonWriter: Context stack overflow.");
        m_contextStack[m_depth++] = new JsonWriterContext { ContextType = type, IndentLevel = indentLevel };
    }

    JsonWriterContext PopContext()
    {
        if (m_depth == 0) throw new InvalidOperationException("JsonWriter: Context stack underflow.");
        return m_contextStack[--m_depth];
    }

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

/// <summary>The writer's state at one nesting depth.</summary>
struct JsonWriterContext
{
    public JsonWriterContextType ContextType;
    public int IndentLevel;

    /// <summary>The next element or property has one before it.</summary>
    public bool NeedsComma;
}

enum JsonWriterContextType
{
    None = 0,
    Root = 1,
    Object = 2,
    Array = 3,
    Property = 4,
}

public sealed class JsonWriterSettings
{
    /// <summary>Line breaks and indentation.</summary>
    public bool PrettyPrint;

    /// <summary>Characters of indentation a level.</summary>
    public int Indentation;

    /// <summary>One tab for every four characters of indentation.</summary>
    public bool UseTabsForIndentation;

    /// <summary>How many objects, arrays and properties can be open at once, the document itself included.</summary>
    public int MaxDepth;

    public static JsonWriterSettings Default => new() { PrettyPrint = true, Indentation = 4, MaxDepth = 64 };
}

/// <summary>Returns a buffer of at least the required length that begins with the bytes of the old one.</summary>
public delegate byte[] ResizeBufferDelegate(byte[] oldBuffer, int requiredCapacity);
