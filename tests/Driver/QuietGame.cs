using Core;
using Core.LiveOps;
using Desktop.Start;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.Languages;
using Engine.Logging;
using Engine.Loop;
using Engine.Maths;
using Engine.Objects;
using Foundation;

namespace Driver;

/// <summary>
/// The game with its services and the gameplay scene, without window, sound or log messages, run as fast as possible.
/// </summary>
static class QuietGame
{
    public const double FrameSeconds = 1 / 60.0;

    /// <param name="window">The window's size, for callers that take screenshots.</param>
    public static void Start((int Width, int Height)? window = null)
    {
        MainThread.Claim();
        Rng.Shared = new Rng(1);
        Time.Provider = new ManualTimeProvider(new DateTimeOffset(2026, 1, 5, 10, 0, 0, TimeSpan.Zero));
        App.ContentFolder = Folders.FindContent();
        App.DataFolder = Directory.CreateTempSubdirectory("quiet-game-").FullName;
        EngineLog.Handler = new ProblemLog();
        FrameLoop.IsDrawing = false;
        PlayerInput.Connect();
        if (window is var (width, height)) GameWindow.Open("", width, height);
        DrawingModule.Connect();
        ContentModule.Connect();
        AudioMixer.Connect(openDevice: false);
        Localization.Initialize();
        EventsModule.Connect();
        GameModule.Connect();
        GameModule.StartServices();
        while (!Service.IsInitialized) RunFrames(1);
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
    }

    public static void RunFrames(int count)
    {
        for (int i = 0; i < count; i++) FrameLoop.RunFrame(FrameSeconds);
    }

    public static void RunSeconds(double seconds) => RunFrames((int)Math.Round(seconds / FrameSeconds));

    /// <summary>Prints only warnings and errors, except for the expected ones about the missing menu and manifest.</summary>
    sealed class ProblemLog : ILogHandler
    {
        public void Write(LogType type, EngineObject? context, string text)
        {
            if (type != LogType.Log && !text.Contains("no UIController") && !text.Contains("no manifest"))
                Console.Error.WriteLine(text);
        }

        public void WriteException(Exception exception, EngineObject? context) => Console.Error.WriteLine(exception);
    }
}
