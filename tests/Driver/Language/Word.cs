using System.Text.RegularExpressions;

namespace Driver;

/// <summary>A word of a script's line; several within double quotes count as one.</summary>
/// <param name="RestOfLine">This word and all that follows, as written.</param>
sealed partial record Word(string Text, string RestOfLine)
{
    public static List<Word> Split(string line) =>
    [
        .. Pattern().Matches(line).Select(match => new Word(
            match.Groups["word"].Value,
            match.Index + match.Length == line.Length ? match.Groups["word"].Value : line[match.Index..])),
    ];

    [GeneratedRegex("""
        "(?<word>[^"]*)"(?=\s|$)|(?<word>\S+)
        """)]
    private static partial Regex Pattern();
}
