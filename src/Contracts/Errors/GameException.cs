using System.Globalization;

namespace ZarederIdeve.Contracts.Errors;

/// <summary>One of the <see cref="GameExceptions"/>, with its text filled in.</summary>
public class GameException(int code, params object?[]? arguments) : Exception(GetFormattedMessage(code, arguments))
{
    public int Code { get; } = code;

    /// <summary>The values fill the text, and stand in <see cref="Exception.Data"/> under their keys.</summary>
    public static GameException Create(int code, params (string Key, object? Value)[] pairs)
    {
        var exception = new GameException(code, [.. pairs.Select(pair => pair.Value)]);
        foreach (var (key, value) in pairs)
        {
            if (value != null) exception.Data[key] = value.ToString() ?? "";
        }

        return exception;
    }

    public static string GetFormattedMessage(int code, params object?[]? arguments)
    {
        string text = GameExceptions.GetMessage(code);
        if (arguments is null or []) return text;
        string prefix = $"<{GameExceptions.GetExceptionName(code)}> ";
        try
        {
            return prefix + string.Format(CultureInfo.InvariantCulture, text, arguments);
        }
        catch (FormatException)
        {
            return prefix + text;
        }
    }
}
