namespace Foundation;

/// <summary>The writer's state at one nesting depth.</summary>
struct JsonWriterContext
{
    public JsonWriterContextType ContextType;
    public int IndentLevel;

    /// <summary>The next element or property has one before it.</summary>
    public bool NeedsComma;
}
