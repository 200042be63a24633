namespace Foundation;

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
