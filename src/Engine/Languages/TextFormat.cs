using System.Text;

namespace Engine.Languages;

/// <summary>
/// Fills the placeholders of a text: {name}, {name:N0} with a number format, {name:plural:coin|coins} with a singular and a
/// plural form. A doubled brace stands for itself, and an unknown name stays as it is written.
/// </summary>
public static class TextFormat
{
    const string Plural = "plural:";

    [ThreadStatic] static StringBuilder? t_text;

    public static string Fill(string template, IReadOnlyDictionary<string, TextVariable>? variables)
    {
        if (!template.Contains('{')) return template;
        var text = (t_text ??= new StringBuilder()).Clear();
        for (int i = 0; i < template.Length; i++)
        {
            char c = template[i];
            if (c is '{' or '}' && i + 1 < template.Length && template[i + 1] == c)
            {
                text.Append(c);
                i++;
                continue;
            }

            int end = c == '{' ? template.IndexOf('}', i) : -1;
            if (end < 0 || !TryFill(text, template[(i + 1)..end], variables)) text.Append(c);
            else i = end;
        }

        return text.ToString();
    }

    static bool TryFill(StringBuilder text, string placeholder, IReadOnlyDictionary<string, TextVariable>? variables)
    {
        int colon = placeholder.IndexOf(':');
        string name = colon < 0 ? placeholder : placeholder[..colon];
        string? format = colon < 0 ? null : placeholder[(colon + 1)..];
        if (variables == null || !variables.TryGetValue(name, out var variable)) return false;
        if (format != null && format.StartsWith(Plural, StringComparison.Ordinal))
        {
            string[] forms = format[Plural.Length..].Split('|');
            text.Append(variable.IsOne ? forms[0] : forms[^1]);
        }
        else
        {
            variable.AppendTo(text, format);
        }

        return true;
    }
}
