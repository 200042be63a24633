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

    /// <summary>When so many more rounds were late than in time, repeated pictures take the time of new ones.</summary>
    const int EnoughLateRounds = 10;

    /// <summary>So many pictures are then shown once. The next one, repeated, tells whether it is still so.</summary>
    const int PicturesBetweenTries = 600;

    readonly FramePacer m_rounds = new(clock);
    double m_overslept;
    int m_lateRounds, m_picturesUntilTry;

    /// <summary>In this round.</summary>
    bool m_hasRepeated;

    public DisplayPace Pace { get; private set; } = DisplayPace.For(Screen.RefreshRate, Time.TargetFrameRate);

    /// <summary>Waits for the next round's turn.</summary>
    public void Wait()
    {
        if (m_hasRepeated) JudgeRepeats();
        Pace = DisplayPace.For(Screen.RefreshRate, Time.TargetFrameRate);
        double due = App.IsPaused ? 1.0 / MinimizedRate : Pace.PictureSeconds;
        double wanted = due * (FrameLoop.IsDrawing ? 1 - Lead : 1) - m_overslept;
        double left = wanted - m_rounds.SecondsSinceRound;
        if (left > 0) sleep(left);
        m_rounds.PictureSeconds = FrameLoop.IsDrawing ? Pace.PictureSeconds : 0;

        // Sleeping is only good to a millisecond or so; the next wait makes up for it.
        m_overslept = left > 0 ? Math.Min(m_rounds.SecondsSinceRound - wanted, LongestOversleep) : 0;
    }

    /// <summary>
    /// Whether the display needs the same picture again: few systems hold one for several refreshes by themselves. Some drivers wait
    /// for a slower display beside the window's, where once is enough.
    /// </summary>
    /// <param name="shown">How often it got the picture already.</param>
    /// <param name="seconds">How long that took.</param>
    public bool ShowsAgain(int shown, double seconds)
    {
        if (shown == 1 && m_picturesUntilTry > 0) m_picturesUntilTry--;
        bool again = shown < Pace.Refreshes && seconds * Pace.RefreshRate < shown + 0.5 && m_picturesUntilTry == 0;
        m_hasRepeated |= again;
        return again;
    }

    /// <inheritdoc cref="FramePacer.RunRound"/>
    public void RunRound(int drawInterval) => m_rounds.RunRound(drawInterval);

    void JudgeRepeats()
    {
        bool isLate = m_rounds.SecondsSinceRound * Pace.RefreshRate > Pace.Refreshes + 0.5;
        m_lateRounds = Math.Clamp(m_lateRounds + (isLate ? 1 : -1), 0, EnoughLateRounds);
        if (m_lateRounds == EnoughLateRounds) m_picturesUntilTry = PicturesBetweenTries;
        m_hasRepeated = false;
    }
}
