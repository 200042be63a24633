using System.Diagnostics;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Starts the game again after the graphics card has lost all pictures, or another computer has written a newer save. The player goes
/// on from the save.
/// </summary>
static class NewStart
{
    /// <summary>A card that fails sooner would do so for ever.</summary>
    static readonly TimeSpan s_shortest = TimeSpan.FromMinutes(1);

    public static void Begin(string[] arguments)
    {
        if (!GlobalSave.IsOvertaken && DateTime.Now - Process.GetCurrentProcess().StartTime < s_shortest)
            throw new StartException("The graphics card has failed. Its newest driver may help, or a restart of the computer.");
        string program = Environment.ProcessPath!;
        bool isHost = Path.GetFileNameWithoutExtension(program) == "dotnet";
        Process.Start(program, isHost ? [Environment.GetCommandLineArgs()[0], .. arguments] : arguments).Dispose();
    }
}
