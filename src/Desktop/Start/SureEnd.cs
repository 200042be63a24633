using System.Diagnostics;
using Engine.Loop;
using Foundation;

namespace Desktop.Start;

/// <summary>
/// Sees to it that the game ends soon after it was asked to. The main thread may be stuck in a call of the system, such as one that
/// waits for a display server or a driver that hangs. Then another thread saves the game and ends the program.
/// </summary>
static class SureEnd
{
    /// <summary>For the frame that is running, and again for each step of the end.</summary>
    static readonly TimeSpan s_patience = TimeSpan.FromSeconds(5);

    /// <param name="hasEnded">Set once all that the game has opened is closed.</param>
    public static void Watch(ManualResetEventSlim hasEnded) =>
        new Thread(() => SeeToIt(hasEnded)) { IsBackground = true, Name = nameof(SureEnd) }.Start();

    static void SeeToIt(ManualResetEventSlim hasEnded)
    {
        App.AwaitQuit();
        if (SpinWait.SpinUntil(static () => !App.IsPlaying, s_patience) && hasEnded.Wait(s_patience)) return;
        Log.Warning("The system doesn't answer. The game ends without it.");

        // A disk can hang as well, and what runs at an orderly exit may wait for the main thread.
        Task.Run(App.Save).Wait(s_patience);
        Task.Run(static () => Environment.Exit(0)).Wait(s_patience);
        Process.GetCurrentProcess().Kill();
    }
}
