using System.Diagnostics;
using Engine.Input;
using Engine.Loop;
using static SDL.SDL3;

namespace Engine.Drawing;

public sealed unsafe partial class GameWindow
{
    /// <summary>Draws only every so many frames, to save power; 1 draws them all.</summary>
    public static int DrawInterval { get; set; } = 1;

    /// <summary>Runs frames until something asks the program to end.</summary>
    public void Run()
    {
        SDL_GL_SetSwapInterval(1);

        // The first frame is due at once.
        long last = Stopwatch.GetTimestamp() - (long)(Stopwatch.Frequency / Time.TargetFrameRate);
        while (!App.QuitRequested)
        {
            WaitForTurn(last);
            long now = Stopwatch.GetTimestamp();
            FrameLoop.IsDrawing = !App.IsPaused && Time.Frame % Math.Max(DrawInterval, 1) == 0;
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
        bool isPacedByDisplay = FrameLoop.IsDrawing && Screen.RefreshRate < Time.TargetFrameRate * 1.1f;
        double wanted = (isPacedByDisplay ? 0.9 : 1) / Time.TargetFrameRate;
        double left = wanted - Stopwatch.GetElapsedTime(lastFrame).TotalSeconds;

        // Sleeping is only good to a millisecond or so; the rest is spent in short turns.
        if (left > 0.002) SDL_DelayNS((ulong)((left - 0.0015) * 1e9));
        while (Stopwatch.GetElapsedTime(lastFrame).TotalSeconds < wanted) Thread.SpinWait(50);
    }
}
