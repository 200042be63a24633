using System.Diagnostics;
using Engine.Input;
using Engine.Loop;
using static SDL.SDL3;

namespace Engine.Drawing;

public sealed unsafe partial class GameWindow
{
    /// <summary>Runs frames until something asks the program to end.</summary>
    public void Run()
    {
        SDL_GL_SetSwapInterval(1);
        long last = Stopwatch.GetTimestamp();
        while (!App.QuitRequested)
        {
            WaitForTurn(last);
            long now = Stopwatch.GetTimestamp();
            FrameLoop.RunFrame(Stopwatch.GetElapsedTime(last, now).TotalSeconds);
            last = now;
        }
    }

    /// <summary>
    /// A display near the wanted rate sets the pace itself. A faster one, or a window that nobody sees and that isn't held
    /// back by any display, is slowed down here.
    /// </summary>
    static void WaitForTurn(long lastFrame)
    {
        if (Screen.RefreshRate < Time.TargetFrameRate * 1.1f && !App.IsPaused) return;
        double wanted = 1.0 / Time.TargetFrameRate;
        double left = wanted - Stopwatch.GetElapsedTime(lastFrame).TotalSeconds;

        // Sleeping is only good to a millisecond or so; the rest is spent in short turns.
        if (left > 0.002) SDL_DelayNS((ulong)((left - 0.0015) * 1e9));
        while (Stopwatch.GetElapsedTime(lastFrame).TotalSeconds < wanted) Thread.SpinWait(50);
    }
}
