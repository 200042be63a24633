using Engine.Loop;

namespace Driver;

/// <summary>The machines of one player, each with a data folder of its own. They take turns.</summary>
static class DeviceCommands
{
    const string Note = "device", First = "first";

    public static string Current(Session session) => session.Progress.Notes.GetValueOrDefault(Note, First);

    [Command("device NAME", "between two lives: plays on another device; a new one is empty, and gets an account of its own",
        BeforeStart = true)]
    public static void Take(Session session, string name)
    {
        if (session.IsRunning) throw new ScriptException("the program has to be stopped first.");
        string current = Current(session);
        if (name == current) return;
        session.Progress.Notes[Note] = name;
        Directory.Move(App.DataFolder, FolderOf(current));
        if (Directory.Exists(FolderOf(name))) Directory.Move(FolderOf(name), App.DataFolder);
        else Directory.CreateDirectory(App.DataFolder);
    }

    [Command("server join", "the next new device will sign in to the first account", BeforeStart = true)]
    public static void Join(Session session) =>
        ScriptServer.Running.Change(state => state.JoinNextInstallTo = state.Accounts.Keys.First());

    /// <summary>Where a device waits for its turn.</summary>
    static string FolderOf(string name) => $"{App.DataFolder}-{name}";
}
