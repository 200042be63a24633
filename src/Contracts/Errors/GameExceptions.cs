using System.Reflection;

namespace ZarederIdeve.Contracts.Errors;

/// <summary>The error codes that game and server share, grouped by thousands.</summary>
public static partial class GameExceptions
{
    public const string DefaultLanguage = "en";

    static GameExceptions()
    {
        var codes = typeof(GameExceptions).GetFields(BindingFlags.Public | BindingFlags.Static)
            .Where(field => field.IsLiteral && field.FieldType == typeof(int))
            .Select(field => (field.Name, Code: (int)field.GetValue(null)!, Text: field.GetCustomAttribute<ErrorTextAttribute>()))
            .ToList();

        var duplicates = codes.GroupBy(each => each.Code, each => each.Name).Where(names => names.Count() > 1)
            .Select(names => $"Error code {names.Key} is used by multiple constants: {string.Join(", ", names)}").ToList();
        if (duplicates.Count > 0)
            throw new InvalidOperationException("Duplicate error codes found:\n" + string.Join('\n', duplicates));

        var missing = codes.Where(each => each.Text == null).Select(each => each.Code).ToList();
        if (missing.Count > 0)
            throw new InvalidOperationException("Missing messages for error codes: " + string.Join(", ", missing));

        CodeToName = codes.ToDictionary(each => each.Code, each => each.Name);
        Messages = codes.ToDictionary(each => each.Code, each => each.Text!.ByLanguage);
    }

    /// <summary>By code, then by language.</summary>
    public static IReadOnlyDictionary<int, IReadOnlyDictionary<string, string>> Messages { get; }

    public static IReadOnlyDictionary<int, string> CodeToName { get; }

    public static string GetMessage(int code) => GetMessage(DefaultLanguage, code);

    public static string GetMessage(string language, int code)
    {
        var texts = Messages.GetValueOrDefault(code) ?? Messages[UnknownError];
        return texts.GetValueOrDefault(language) ?? texts[DefaultLanguage];
    }

    public static string GetExceptionName(int code) => CodeToName.GetValueOrDefault(code, "UnknownGameExceptionCode");
}
