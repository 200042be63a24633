namespace Engine.Content;

/// <summary>A type that parses itself from an inline value in a content file.</summary>
public interface ITextValue<TSelf> where TSelf : ITextValue<TSelf>
{
    /// <summary>The expected form, for error messages: "a number", "2 numbers".</summary>
    static abstract string Expected { get; }

    static abstract bool TryRead(string text, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out TSelf? value);
}
