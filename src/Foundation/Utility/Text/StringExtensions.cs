using System.Diagnostics.CodeAnalysis;
using System.Text.RegularExpressions;

namespace Foundation;

public static partial class StringExtensions
{
    public static bool IsNullOrEmpty([NotNullWhen(false)] this string? s) => string.IsNullOrEmpty(s);

    public static bool IsNullOrWhiteSpace([NotNullWhen(false)] this string? s) => string.IsNullOrWhiteSpace(s);

    /// <summary>A blank before every capital: HelloWorld becomes Hello World, and ABC becomes A B C.</summary>
    public static string SplitCamelCase(this string input) => Capital().Replace(input, " $0").Trim();

    [GeneratedRegex("[A-Z]")]
    private static partial Regex Capital();
}
