using System.Reflection;
using System.Runtime.CompilerServices;
using Engine.Content;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;

namespace Driver;

/// <summary>Starting and ending the program, and settings of the simulated machine.</summary>
static class ProgramCommands
{
    [Command("start", "the game, in English", BeforeStart = true)]
    static void Start(Session session) => session.Start([]);

    [Command("start OPTIONS...", "those of the program, such as --level 3, --language tr or --verbose", BeforeStart = true)]
    static void Start(Session session, string options) => session.Start(Word.Split(options).Select(word => word.Text));

    [Command("stop", "ends the program in order; a start may follow")]
    static void Stop(Session session) => session.Stop();

    [Command("kill", "ends the program the hard way; a start may follow")]
    static void Kill(Session session) => session.Kill();

    [Command("close", "the player closes the window; the game may ask something first")]
    static void Close(Session session)
    {
        App.Close();
        session.RunFrames(2);
    }

    [Command("look away", "the window loses the focus, as it does for a player who then kills the program")]
    static void LookAway(Session session)
    {
        App.SetFocus(false);
        session.RunFrames(2);
    }

    [Command("size WxH", "of the window, until the next size", BeforeStart = true)]
    static void Size(Session session, string size) => session.Resize(size);

    [Command("notch TOP BOTTOM", "takes so many pixels from the safe area, until the next size")]
    static void Notch(Session session, int top, int bottom)
    {
        Screen.SafeArea = new Area(0, bottom, Screen.Width, Screen.Height - top - bottom);
        session.RunFrames(2);
    }

    [Command("rate FRAMES", "a second instead of 60, as on a slow machine, until the program ends", BeforeStart = true)]
    static void Rate(Session session, int frames) => Session.FrameSeconds = 1.0 / frames;

    [Command("content FOLDER...", "is searched after the game's own, until the program ends", BeforeStart = true)]
    static void Content(Session session, string folder) => ContentFiles.AddFolder(folder);

    [Command("toolbox", "loads the parts of the framework that the game doesn't use, and their samples", BeforeStart = true)]
    static void Toolbox(Session session)
    {
        RuntimeHelpers.RunModuleConstructor(Assembly.Load("Toolbox").ManifestModule.ModuleHandle);
        ContentFiles.AddFolder("tests/Toolbox.Tests/Scenes");
    }

    [Command("allow TEXT...", "from here on, errors and faults of a shot with this text don't fail the script", BeforeStart = true)]
    static void Allow(Session session, string text) => session.Progress.Allowed.Add(text);
}
