using Engine.Logging;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>
/// Lowers the quality by a step when the card is too slow for a level's pictures. It stays so until the program's end.
/// </summary>
/// <param name="finish">Waits until the card has drawn the picture, without showing it.</param>
sealed class QualityWatch(TimeProvider clock, WindowPacer pacer, Action finish)
{
    /// <summary>Seconds between two looks at a picture. The card and the game work less well together then.</summary>
    const double LookInterval = 0.25;

    /// <summary>A picture is late if it took longer than this, in multiples of its time on the display.</summary>
    const double Late = 1.25;

    /// <summary>Most of so many looks decide: in a level's first seconds shaders are compiled, which says nothing about the others.</summary>
    const int Looks = 20;

    long m_begin, m_lastLook;
    int m_looks, m_slow;

    /// <summary>Since the last look: a card that is a little too slow makes only some pictures late.</summary>
    bool m_wasLate;

    /// <summary>This picture is looked at.</summary>
    bool m_isWatched;

    double DueSeconds => pacer.Pace.PictureSeconds * GameWindow.DrawInterval;

    /// <summary>
    /// To be called before anything is drawn. Only a level, which has a sun, can be too much for a card, and a screen above it may
    /// want more pictures than the level does.
    /// </summary>
    public void BeginPicture()
    {
        m_wasLate |= SecondsSince(m_begin) > DueSeconds * Late;
        m_isWatched = SunLight.Current != null && Time.TargetFrameRate <= DisplayPace.UsualRate && App.HasFocus
            && SecondsSince(m_lastLook) >= LookInterval;

        // Earlier pictures may still wait for the display, which would count as this one's drawing.
        if (m_isWatched && m_wasLate) finish();
        m_begin = clock.GetTimestamp();
    }

    /// <summary>To be called before the picture is shown.</summary>
    public void EndPicture()
    {
        if (!m_isWatched) return;
        m_lastLook = clock.GetTimestamp();
        if (m_wasLate) finish();

        // Otherwise it was the game's logic that took long, or a display that is covered or switched off.
        if (m_wasLate && SecondsSince(m_begin) > DueSeconds) m_slow++;
        m_wasLate = false;
        if (++m_looks < Looks) return;
        if (m_slow > Looks / 2 && DrawQuality.Current != DrawQuality.All[^1])
        {
            DrawQuality.Current = DrawQuality.Current.Cheaper;
            EngineLog.Message($"The drawing's quality is now \"{DrawQuality.Current.Name}\".");
        }

        (m_looks, m_slow) = (0, 0);
    }

    double SecondsSince(long timestamp) => clock.GetElapsedTime(timestamp).TotalSeconds;
}
