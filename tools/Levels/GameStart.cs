using Core;
using Desktop.Start;
using Engine.Audio;
using Engine.Content;
using Engine.Drawing;
using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Foundation;

namespace Levels;

/// <summary>The game without a window, as far as the levels need it.</summary>
static class GameStart
{
    const double FrameSeconds = 1 / 60.0;

    public static string SketchFolder => Path.Combine(App.ContentFolder, "..", "tools", "Levels");

    public static void Start()
    {
        MainThread.Claim();
        Time.Provider = new ManualTimeProvider(new DateTimeOffset(2026, 1, 5, 10, 0, 0, TimeSpan.Zero));
        App.ContentFolder = Folders.FindContent();
        App.DataFolder = Directory.CreateTempSubdirectory("levels-").FullName;
        EngineLog.Handler = new ProblemLog();
        FrameLoop.IsDrawing = false;
        PlayerInput.Connect();
        DrawingModule.Connect();
        ContentModule.Connect();
        AudioMixer.Connect(openDevice: false);
        GameModule.Connect();
        while (!Service.IsInitialized) RunFrames(1);
        Scenes.Load("Gameplay", SceneLoadMode.Alone);
        RunFrames(2);
    }

    public static void RunFrames(int count)
    {
        for (int i = 0; i < count; i++) FrameLoop.RunFrame(FrameSeconds);
    }

    public static void RunSeconds(double seconds) => RunFrames((int)Math.Round(seconds / FrameSeconds));

    /// <summary>Only what went wrong is worth a line.</summary>
    sealed class ProblemLog : ILogHandler
    {
        public void Write(LogType type, EngineObject? context, string text)
        {
            if (type != LogType.Log && !text.Contains("no UIController")) Console.Error.WriteLine(text);
        }

        public void WriteException(Exception exception, EngineObject? context) => Console.Error.WriteLine(exception);
    }
}
