using System.Reflection;

namespace Driver;

/// <summary>A script command: its syntax, and the method that runs it.</summary>
sealed class Command
{
    readonly MethodInfo m_method;
    readonly CommandAttribute m_attribute;
    readonly string[] m_words;

    Command(MethodInfo method, CommandAttribute attribute) =>
        (m_method, m_attribute, m_words) = (method, attribute, attribute.Usage.Split(' '));

    /// <summary>Sorted so that, of several that match a line, the one with more literal words comes first.</summary>
    public static IReadOnlyList<Command> All { get; } =
    [
        .. MarkedMethods.Find<CommandAttribute>().Select(found => new Command(found.Method, found.Attribute))
            .OrderBy(command => command.Name, StringComparer.Ordinal)
            .ThenByDescending(command => command.m_words.Count(IsFixed))
            .ThenBy(command => command.m_attribute.Usage, StringComparer.Ordinal),
    ];

    public static string Help => string.Join('\n', All);

    public string Name => m_words[0];

    public bool NeedsGame => !m_attribute.BeforeStart;

    bool TakesRest => m_words[^1].EndsWith("...");

    /// <summary>The method's arguments, or null if the line doesn't match.</summary>
    public object[]? Match(IReadOnlyList<Word> words)
    {
        if (TakesRest ? words.Count < m_words.Length : words.Count != m_words.Length) return null;
        if (m_words.Where((word, i) => IsFixed(word) && word != words[i].Text).Any()) return null;
        var texts = Enumerable.Range(0, m_words.Length).Where(i => !IsFixed(m_words[i]))
            .Select(i => TakesRest && i == m_words.Length - 1 ? words[i].RestOfLine : words[i].Text);
        return [.. texts.Zip(m_method.GetParameters().Skip(1), (text, parameter) => Values.Parse(text, parameter.ParameterType))];
    }

    public void Run(Session session, object[] values) =>
        m_method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [session, .. values], null);

    public override string ToString() => $"{m_attribute.Usage,-32} {m_attribute.Help}".TrimEnd();

    static bool IsFixed(string word) => char.IsLower(word[0]);
}
