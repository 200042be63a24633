namespace Driver;

/// <summary>One line of a script: its command with the values.</summary>
sealed record ScriptLine(int Number, string Text, Command Command, object[] Values)
{
    public static ScriptLine Parse(int number, string text)
    {
        var words = Word.Split(text);
        var forms = Command.All.Where(command => command.Name == words[0].Text).ToList();
        foreach (var command in forms)
        {
            if (command.Match(words) is { } values) return new ScriptLine(number, text, command, values);
        }

        throw new ScriptException(forms.Count == 0
            ? $"there is no command \"{words[0].Text}\". Known are:\n{Command.Help}"
            : $"expected is\n{string.Join('\n', forms)}");
    }

    public override string ToString() => $"Line {Number}: {Text}";
}
