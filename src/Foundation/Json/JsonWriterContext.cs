namespace Foundation;

/// <summary>What is open at one depth of the document.</summary>
struct JsonWriterContext
{
    public JsonWriterContextType ContextType;
    public int IndentLevel;

    /// <summary>The next element or property has one before it.</summary>
    public bool NeedsComma;
}
