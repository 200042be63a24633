using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Core.Texts;

namespace Talven.Backend.Common;

/// <summary>
/// Finds offensive words, in any case. The list's "all" counts everywhere, its "identifiers" only in names. A star at
/// either end of an entry stands for the rest of a word, and an entry that begins with "!!!" is switched off.
/// </summary>
public partial class ProfanityAnalyzer
{
    const string ResourceName = "profanity_list.json";
    const string ParseFailure = "Failed to parse profanity list JSON";
    const RegexOptions Options = RegexOptions.IgnoreCase | RegexOptions.CultureInvariant | RegexOptions.Compiled;

    readonly Regex m_identifierRegex;
    readonly Regex m_sentenceRegex;

    public ProfanityAnalyzer() : this(AssemblyResourceLoader.ReadContent(typeof(ProfanityAnalyzer).Assembly, ResourceName)) { }

    /// <exception cref="JsonException">The list can't be read.</exception>
    public ProfanityAnalyzer(string? listJson)
    {
        var list = JsonNode.Parse(listJson ?? "null") as JsonObject ?? throw new JsonException(ParseFailure);
        m_sentenceRegex = new Regex(BuildRegexPattern(WordsOf(list, "all")), Options);
        m_identifierRegex = new Regex(BuildRegexPattern([.. WordsOf(list, "all"), .. WordsOf(list, "identifiers")]), Options);
    }

    /// <summary>A plus in an entry stays a regex quantifier, to match repeated letters.</summary>
    [GeneratedRegex(@"[.^$()\[\]{}?\\]")]
    private static partial Regex Escaped { get; }

    public virtual bool IsProfaneIdentifier(string? identifier, out string? profanity) =>
        Find(m_identifierRegex, identifier, out profanity);

    public virtual bool IsProfaneSentence(string? sentence, out string? profanity) =>
        Find(m_sentenceRegex, sentence, out profanity);

    public static string BuildRegexPattern(IEnumerable<string> words) =>
        string.Join('|', words.Where(static word => !word.StartsWith("!!!", StringComparison.Ordinal)).Select(PatternOf));

    static string PatternOf(string entry)
    {
        string word = Escaped.Replace(entry.Trim('*'), @"\$0");
        return (entry.StartsWith('*'), entry.EndsWith('*')) switch
        {
            (true, true) => $@"\w*{word}\w*",
            (true, false) => $@"\b\w*{word}\b",
            (false, true) => $@"\b{word}\w*\b",
            _ => $@"\b{word}\b",
        };
    }

    static IEnumerable<string> WordsOf(JsonObject list, string name) => list[name]?.AsArray().GetValues<string>() ?? [];

    /// <summary>The pattern of an empty list matches nothing but an empty text, which doesn't count as a match.</summary>
    static bool Find(Regex pattern, string? text, out string? profanity)
    {
        profanity = !string.IsNullOrWhiteSpace(text) && pattern.Match(text) is { Length: > 0 } match ? match.Value : null;
        return profanity != null;
    }
}
