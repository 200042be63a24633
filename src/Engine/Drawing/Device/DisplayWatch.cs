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
    const double HeldUp = 0.95, TooLong = 1.25, LongestSample = 3;

    /// <summary>With a smaller share of pictures held up, the display doesn't set the pace.</summary>
    const double LeastShare = 0.15;

    float m_reportedRate, m_rate;
    double m_heldUpShare, m_length;

    public DisplayWatch() => Follow();

    public DisplayPace Pace { get; private set; }

    /// <summary>The display sets the pace.</summary>
    public bool HoldsUp => m_heldUpShare > LeastShare;

    /// <summary>Takes over what the system reports and the game wants.</summary>
    public void Follow()
    {
        if (m_reportedRate != Screen.RefreshRate) m_rate = m_reportedRate = Screen.RefreshRate;
        var pace = DisplayPace.For(m_rate, Time.TargetFrameRate);
        if (pace == Pace) return;
        (Pace, m_heldUpShare, m_length) = (pace, 1, 1);
    }

    /// <param name="seconds">That a round with a picture took.</param>
    public void Note(double seconds)
    {
        double length = seconds / Pace.PictureSeconds;
        m_heldUpShare += ((length > HeldUp ? 1 : 0) - m_heldUpShare) / Memory;
        m_length += (Math.Min(length, LongestSample) - m_length) / Memory;

        // Should the card be the slow one, nothing is lost. As soon as it is fast again, the reported rate gets another chance.
        if (Pace.Refreshes > 1 && m_length > TooLong) m_rate = Math.Max((float)(Pace.Refreshes / seconds), DisplayPace.UsualRate);
        else if (!HoldsUp) m_rate = m_reportedRate;
    }
}
