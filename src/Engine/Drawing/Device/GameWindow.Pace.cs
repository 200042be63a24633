using System.Diagnostics;
using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

public sealed unsafe partial class GameWindow
{
    /// <summary>The window stops waiting for the first scene after this many frames.</summary>
    const int StartFrames = 30;

    Action? m_runWhileHeld;
    long m_drawingStart;

    /// <summary>Draws only every so many frames, to save power; 1 draws them all.</summary>
    public static int DrawInterval { get; set; } = 1;

    /// <summary>Runs frames until something asks the program to end.</summary>
    /// <param name="keepsQuality">Leaves <see cref="DrawQuality.Current"/> as it is, however slow drawing may be.</param>
    public void Run(bool keepsQuality = false)
    {
        SDL_GL_SetSwapInterval(1);
        LookForFocus();
        if (!keepsQuality) GovernQuality();
        RunToFirstScene();
        var pacer = new FramePacer(TimeProvider.System);
        m_runWhileHeld = () =>
        {
            WaitForTurn(pacer);
            pacer.RunRound(DrawInterval);
        };
        SDL_AddEventWatch(&RunWhileHeld, 0);
        while (!App.QuitRequested)
        {
            WaitForTurn(pacer);
            FetchEvents();
            pacer.RunRound(DrawInterval);
        }

        SDL_RemoveEventWatch(&RunWhileHeld, 0);
    }

    /// <summary>The window may have opened behind another, and is told only of changes.</summary>
    void LookForFocus()
    {
        FetchEvents();
        App.SetFocus(s_isUnseen || (SDL_GetWindowFlags(m_window) & SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS) != 0);
    }

    /// <summary>
    /// Until the first scene stands there is nothing to see: frames aren't drawn and follow each other at once.
    /// </summary>
    void RunToFirstScene()
    {
        FrameLoop.IsDrawing = false;
        Scenes.Loaded += Show;
        for (long last = Stopwatch.GetTimestamp(); !FrameLoop.IsDrawing && Time.Frame < StartFrames && !App.QuitRequested;)
        {
            FetchEvents();
            long now = Stopwatch.GetTimestamp();
            FrameLoop.RunFrame(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
        }

        Scenes.Loaded -= Show;

        static void Show(Scene scene, SceneLoadMode mode) => FrameLoop.IsDrawing = true;
    }

    void GovernQuality()
    {
        var governor = new QualityGovernor(DrawQuality.Current = QualityGovernor.FirstQualityOf(GraphicsDevice.Current!));
        FrameLoop.Add(FrameStep.Drawing, int.MinValue, () => m_drawingStart = Stopwatch.GetTimestamp());
        FrameLoop.Add(FrameStep.Drawing, PresentOrder + 1, () =>
        {
            // Judged only with focus: systems throttle the frames of covered windows.
            if (App.HasFocus) governor.Judge(Stopwatch.GetElapsedTime(m_drawingStart).TotalSeconds);
            if (ReferenceEquals(governor.Quality, DrawQuality.Current)) return;
            DrawQuality.Current = governor.Quality;
            EngineLog.Message($"Drawing is too slow; its quality is now \"{governor.Quality.Name}\".");
        });
    }

    /// <summary>
    /// A display near the target rate paces the frames by vsync, and this only steps in where it doesn't. On a faster display,
    /// and for frames that aren't shown, this does all the pacing.
    /// </summary>
    static void WaitForTurn(FramePacer pacer)
    {
        int rate = Time.TargetFrameRate >= 1 ? Time.TargetFrameRate : 60;
        bool isPacedByDisplay = FrameLoop.IsDrawing && Screen.RefreshRate < rate * 1.1f;
        double wanted = (isPacedByDisplay ? 0.9 : 1) / rate;
        double left = wanted - pacer.SecondsSinceRound;

        // Sleeping is only good to a millisecond or so; while the window has focus, the rest is spent spinning.
        double reserve = App.HasFocus ? 0.0015 : 0;
        if (left > reserve) SDL_DelayNS((ulong)((left - reserve) * 1e9));
        while (pacer.SecondsSinceRound < wanted) Thread.SpinWait(50);
    }
}
