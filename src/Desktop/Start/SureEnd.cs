using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Loop;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Sees to it that the game ends soon after it was asked to, from its first moment on. The main thread may be stuck in a call of the
/// system, such as one that waits for a display server or a driver that hangs. Then another thread saves the game and ends the program.
/// </summary>
sealed partial class SureEnd : IDisposable
{
    /// <summary>For the frame that is running, and again for the rest of the end.</summary>
    const int SecondsOfPatience = 5;

    /// <summary>A slow disk must not cost the last minutes of play. One that hangs must not hold the game for ever.</summary>
    static readonly TimeSpan s_longestSave = TimeSpan.FromMinutes(1);

    readonly ManualResetEventSlim m_hasEnded = new();
    readonly PosixSignalRegistration[] m_signals;

    public SureEnd()
    {
        // Ctrl+C, a closed terminal and a system shutdown also end the game in an orderly way. On Windows the window hears of the last.
        PosixSignal[] signals = [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP];
        m_signals = [.. signals.Select(signal => PosixSignalRegistration.Create(signal, Quit))];
        new Thread(SeeToIt) { IsBackground = true, Name = nameof(SureEnd) }.Start();
    }

    /// <summary>To be called once all that the game has opened is closed.</summary>
    public void Dispose()
    {
        m_hasEnded.Set();
        foreach (var signal in m_signals) signal.Dispose();
    }

    void Quit(PosixSignalContext signal)
    {
        signal.Cancel = true;
        App.Quit();

        // Windows ends the program as soon as this returns, and five seconds after the terminal was closed in any case.
        if (OperatingSystem.IsWindows() && signal.Signal != PosixSignal.SIGINT) m_hasEnded.Wait();
    }

    void SeeToIt()
    {
        App.AwaitQuit();
        if (IsSoon(static () => !App.IsPlaying) && IsSoon(() => m_hasEnded.IsSet)) return;
        Log.Warning("The system doesn't answer. The game ends without it.");
        Task.Run(App.Save).Wait(s_longestSave);

        // An orderly exit would take down the drivers' libraries while the main thread may still be in them, and crash or wait for it.
        if (!OperatingSystem.IsWindows()) ExitAtOnce(0);
        Process.GetCurrentProcess().Kill();
    }

    /// <summary>
    /// Counts short waits instead of looking at a clock, which also runs while the computer sleeps or a debugger holds the game.
    /// </summary>
    static bool IsSoon(Func<bool> condition)
    {
        const int Milliseconds = 20;
        for (int waits = SecondsOfPatience * 1000 / Milliseconds; waits > 0 && !condition(); waits--) Thread.Sleep(Milliseconds);
        return condition();
    }

    [LibraryImport("libc", EntryPoint = "_exit")]
    private static partial void ExitAtOnce(int code);
}
