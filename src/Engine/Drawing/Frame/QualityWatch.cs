using Engine.Logging;
using Engine.Loop;

namespace Engine.Drawing;

/// <summary>Times a window's pictures for the <see cref="QualityGovernor"/>, while they show a level.</summary>
sealed class QualityWatch(QualityGovernor governor, TimeProvider clock, WindowPacer pacer)
{
    /// <summary>In the first seconds of a level shaders are compiled, which says nothing about the others.</summary>
    const double WarmUp = 2;

    SunLight? m_sun;
    long m_levelStart, m_drawingStart, m_lastPicture;

    public void Begin()
    {
        FrameLoop.Add(FrameStep.Drawing, int.MinValue, BeginPicture);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 1, EndPicture);
    }

    public void End()
    {
        FrameLoop.Remove(FrameStep.Drawing, BeginPicture);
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

    void EndPicture()
    {
        long now = clock.GetTimestamp(), last = m_lastPicture;
        m_lastPicture = now;

        // Systems throttle the pictures of covered windows.
        if (m_sun == null || !App.HasFocus || SecondsFrom(m_levelStart) < WarmUp) return;
        governor.Judge(SecondsFrom(last), SecondsFrom(m_drawingStart), pacer.Pace.PictureSeconds * GameWindow.DrawInterval);

        double SecondsFrom(long start) => clock.GetElapsedTime(start, now).TotalSeconds;
    }
}
