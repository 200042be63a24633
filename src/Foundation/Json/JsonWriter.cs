using System.Text;

namespace Foundation;

/// <summary>
/// Writes JSON as UTF-8 straight into the caller's buffer, without allocating per token. It places commas and indentation and
/// refuses tokens that don't belong where they are written. Numbers, booleans and null are written as raw text.
/// </summary>
public sealed partial class JsonWriter
{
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
}
