using Engine.Input;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>Runs a window's rounds: at the pace of its display while pictures are shown, and by the clock otherwise.</summary>
/// <param name="sleep">Takes seconds.</param>
sealed class WindowPacer(TimeProvider clock, Action<double> sleep)
{
    /// <summary>Rounds a second while the window is minimized.</summary>
    const int MinimizedRate = 10;

    /// <summary>In seconds. What goes beyond it is a busy machine's doing.</summary>
    const double LongestOversleep = 0.002;

    /// <summary>
    /// A round may begin so much sooner than its picture is due: the display holds up whoever presents one too soon. Where none does,
    /// as with a driver that was told not to wait, the game still moves evenly.
    /// </summary>
    const double Lead = 0.01;

    readonly FramePacer m_rounds = new(clock);
    double m_overslept;

    public DisplayPace Pace { get; private set; } = DisplayPace.For(Screen.RefreshRate, Time.TargetFrameRate);

    /// <summary>Waits for the next round's turn.</summary>
    public void Wait()
    {
        Pace = DisplayPace.For(Screen.RefreshRate, Time.TargetFrameRate);
        double due = App.IsPaused ? 1.0 / MinimizedRate : Pace.PictureSeconds;
        double wanted = due * (FrameLoop.IsDrawing ? 1 - Lead : 1) - m_overslept;
        double left = wanted - m_rounds.SecondsSinceRound;
        if (left > 0) sleep(left);
        m_rounds.PictureSeconds = FrameLoop.IsDrawing ? Pace.PictureSeconds : 0;

        // Sleeping is only good to a millisecond or so; the next wait makes up for it.
        m_overslept = left > 0 ? Math.Min(m_rounds.SecondsSinceRound - wanted, LongestOversleep) : 0;
    }

    /// <inheritdoc cref="FramePacer.RunRound"/>
    public void RunRound(int drawInterval) => m_rounds.RunRound(drawInterval);
}
