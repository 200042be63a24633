using Engine.Input;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>
/// What the display really does, which shows in how long a round with a picture takes: whoever is too early is held up until the
/// picture's turn. Some drivers wait for another display than the window's, others for none at all.
/// </summary>
sealed class DisplayWatch
{
    /// <summary>About so many pictures are remembered. After a late one, a driver takes several without a wait.</summary>
    const double Memory = 30;

    /// <summary>In multiples of a picture's time on the display.</summary>
    const double HeldUp = 0.95, TooLong = 1.05;

    /// <summary>With a smaller share of pictures held up, the display doesn't set the pace.</summary>
    const double LeastShare = 0.15;

    /// <summary>If so many pictures in a row take too long, the display's rate is another one. A single picture tells it badly.</summary>
    const int Proof = 30;

    readonly TimeProvider m_clock;
    float m_reportedRate, m_rate;
    double m_heldUpShare;
    int m_tooLong;

    /// <summary>When the last picture came that didn't take too long.</summary>
    long m_lastGood;

    public DisplayWatch(TimeProvider clock)
    {
        m_clock = clock;
        Follow();
    }

    public DisplayPace Pace { get; private set; }

    /// <summary>The display sets the pace.</summary>
    public bool HoldsUp => m_heldUpShare > LeastShare;

    /// <summary>Takes over what the system reports and the game wants.</summary>
    public void Follow()
    {
        if (m_reportedRate != Screen.RefreshRate) m_rate = m_reportedRate = Screen.RefreshRate;
        var pace = DisplayPace.For(m_rate, Time.TargetFrameRate);
        if (pace == Pace) return;
        (Pace, m_heldUpShare) = (pace, 1);
        BeginRow();
    }

    /// <param name="seconds">That a round with a picture took.</param>
    public void Note(double seconds)
    {
        double length = seconds / Pace.PictureSeconds;
        m_heldUpShare += ((length > HeldUp ? 1 : 0) - m_heldUpShare) / Memory;
        if (length <= TooLong) BeginRow();
        else if (++m_tooLong == Proof) Doubt();
        if (!HoldsUp) m_rate = m_reportedRate;
    }

    void BeginRow() => (m_tooLong, m_lastGood) = (0, m_clock.GetTimestamp());

    /// <summary>
    /// Should the card be the slow one, nothing is lost: a measured rate that doesn't hold either gives way to the reported one.
    /// </summary>
    void Doubt()
    {
        double seconds = m_clock.GetElapsedTime(m_lastGood).TotalSeconds;
        if (m_rate != m_reportedRate) m_rate = m_reportedRate;
        else if (Pace.Refreshes > 1) m_rate = Math.Max((float)(Pace.Refreshes * Proof / seconds), DisplayPace.UsualRate);
        BeginRow();
    }
}
