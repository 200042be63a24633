using Engine.Logging;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>
/// Times a window's pictures for the <see cref="QualityGovernor"/>, while they show a level. A picture that only waits for a display,
/// which may be switched off, or covered by another window, isn't late.
/// </summary>
/// <param name="finish">Waits until the card has drawn the picture, without showing it.</param>
sealed class QualityWatch(QualityGovernor governor, TimeProvider clock, WindowPacer pacer, Action finish)
{
    /// <summary>Seconds between two looks at who is to blame for late pictures. The card and the game work less well together then.</summary>
    const double LookInterval = 0.25;

    /// <summary>In the first seconds of a level shaders are compiled, which says nothing about the others.</summary>
    const double WarmUp = 2;

    SunLight? m_sun;
    long m_levelStart, m_drawingStart, m_lastPicture, m_lastLook;
    bool m_isLate, m_isDisplaySlow;

    double DueSeconds => pacer.Pace.PictureSeconds * GameWindow.DrawInterval;

    public void Begin()
    {
        FrameLoop.Add(FrameStep.Drawing, int.MinValue, BeginPicture);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder - 1, LookWhoIsSlow);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 1, EndPicture);
    }

    public void End()
    {
        FrameLoop.Remove(FrameStep.Drawing, BeginPicture);
        FrameLoop.Remove(FrameStep.Drawing, LookWhoIsSlow);
        FrameLoop.Remove(FrameStep.Drawing, EndPicture);
    }

    void BeginPicture()
    {
        m_drawingStart = clock.GetTimestamp();
        if (!ReferenceEquals(m_sun, SunLight.Current)) NoticeLevel();
        if (governor.Quality == DrawQuality.Current) return;
        DrawQuality.Current = governor.Quality;
        EngineLog.Message($"The drawing's quality is now \"{governor.Quality.Name}\".");
    }

    /// <summary>Nothing but a level has a sun, and each brings its own.</summary>
    void NoticeLevel()
    {
        (m_sun, m_levelStart) = (SunLight.Current, m_drawingStart);
        if (m_sun != null) governor.BeginLevel();
    }

    void LookWhoIsSlow()
    {
        if (!m_isLate || SecondsSince(m_lastLook) < LookInterval) return;
        finish();
        m_lastLook = clock.GetTimestamp();
        m_isDisplaySlow = SecondsSince(m_lastPicture) <= DueSeconds;
    }

    void EndPicture()
    {
        double seconds = SecondsSince(m_lastPicture);
        m_lastPicture = clock.GetTimestamp();
        m_isLate = seconds > DueSeconds * QualityGovernor.Late;

        // Systems throttle the pictures of covered windows.
        if (m_sun == null || !App.HasFocus || SecondsSince(m_levelStart) < WarmUp) return;
        governor.Judge(m_isLate && m_isDisplaySlow ? DueSeconds : seconds, SecondsSince(m_drawingStart), DueSeconds);
    }

    double SecondsSince(long timestamp) => clock.GetElapsedTime(timestamp).TotalSeconds;
}
