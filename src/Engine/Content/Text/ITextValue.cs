namespace Engine.Content;

/// <summary>A type that content files can write in a word or line, by its own rules.</summary>
public interface ITextValue<TSelf> where TSelf : ITextValue<TSelf>
{
    /// <summary>The expected form, for error messages: "a number", "2 numbers".</summary>
    static abstract string Expected { get; }

    static abstract bool TryRead(string text, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out TSelf? value);
}
