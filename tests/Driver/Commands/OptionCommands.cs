using Core.Options;

namespace Driver;

/// <summary>
/// The rows of the options panel, by their member names. The panel is opened for each, and closed unless it was open.
/// </summary>
static class OptionCommands
{
    [Command("option NAME", "presses a button of the options panel, or prints a row")]
    public static void Press(Session session, string name) => Use(session, name, row =>
    {
        if (row.Press != null) row.Press();
        else Console.WriteLine($"{name}: {row.Read()}");
    });

    [Command("option NAME VALUE...", "sets a row, or presses a button so many times")]
    public static void Set(Session session, string name, string value) => Use(session, name, row =>
    {
        if (row.Press != null && int.TryParse(value, out int presses))
        {
            for (int i = 0; i < presses; i++) row.Press();
        }
        else if (!row.TryWrite(value))
        {
            throw session.Failure($"{name} can't be \"{value}\"");
        }
    });

    [Topic("options", "the values of the options panel by their names", OnRequest = true)]
    public static object Options() =>
        DebugConsole.Rows.Where(static row => row.Press == null).ToDictionary(static row => row.Name, static row => row.Read());

    static void Use(Session session, string name, Action<OptionRow> action)
    {
        while (DebugOptions.Current == null) session.RunFrame();
        var row = DebugConsole.Rows.FirstOrDefault(row => row.Name == name) ?? throw session.Failure($"there is no option {name}");
        bool wasOpen = DebugConsole.IsVisible;
        DebugConsole.Show();
        action(row);
        if (!wasOpen) DebugConsole.Hide();
        session.RunFrame();
    }
}
