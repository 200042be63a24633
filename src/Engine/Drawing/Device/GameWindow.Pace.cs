using System.Diagnostics;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;
using static SDL.SDL3;

namespace Engine.Drawing;

public sealed unsafe partial class GameWindow
{
    /// <summary>A first scene that takes longer won't come; the window must not wait for it.</summary>
    const int StartFrames = 30;

    /// <summary>Draws only every so many frames, to save power; 1 draws them all.</summary>
    public static int DrawInterval { get; set; } = 1;

    /// <summary>Runs frames until something asks the program to end.</summary>
    public void Run()
    {
        SDL_GL_SetSwapInterval(1);

        // Until the first scene stands there is nothing to see: frames aren't drawn and follow each other at once.
        bool isStarting = true;
        Scenes.Loaded += (_, _) =>
        {
            if (isStarting) FrameLoop.IsDrawing = true;
            isStarting = false;
        };
        long last = Stopwatch.GetTimestamp();
        while (!App.QuitRequested)
        {
            isStarting &= Time.Frame < StartFrames;
            if (!isStarting) WaitForTurn(last);
            long now = Stopwatch.GetTimestamp();
            FrameLoop.IsDrawing = !isStarting && !App.IsPaused && Time.Frame % Math.Max(DrawInterval, 1) == 0;
            FrameLoop.RunFrame(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
        }
    }

    /// <summary>
    /// A display near the wanted rate sets the pace, and this only steps in where it doesn't. Frames for a faster display, and
    /// those that aren't shown, get their whole pace from here.
    /// </summary>
    static void WaitForTurn(long lastFrame)
    {
        int rate = Time.TargetFrameRate >= 1 ? Time.TargetFrameRate : 60;
        bool isPacedByDisplay = FrameLoop.IsDrawing && Screen.RefreshRate < rate * 1.1f;
        double wanted = (isPacedByDisplay ? 0.9 : 1) / rate;
        double left = wanted - Stopwatch.GetElapsedTime(lastFrame).TotalSeconds;

        // Sleeping is only good to a millisecond or so; the rest is spent in short turns.
        if (left > 0.002) SDL_DelayNS((ulong)((left - 0.0015) * 1e9));
        while (Stopwatch.GetElapsedTime(lastFrame).TotalSeconds < wanted) Thread.SpinWait(50);
    }
}
