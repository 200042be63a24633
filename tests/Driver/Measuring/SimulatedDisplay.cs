using Engine.Drawing;
using Engine.Input;
using Engine.Loop;

namespace Driver;

/// <summary>
/// A display and a card that exist only on the driver's clock. The window's own pacer and governor run against them, and what is
/// drawn is thrown away.
/// </summary>
sealed class SimulatedDisplay
{
    /// <summary>Each cheaper quality takes this share of the time of the one before.</summary>
    const double CheaperShare = 0.6;

    readonly Session m_session;
    readonly WindowPacer m_pacer;
    readonly QualityGovernor m_governor;
    readonly QualityWatch m_watch;
    double m_pictureSeconds, m_refreshes;
    int m_pictures, m_uneven;

    public SimulatedDisplay(Session session, GraphicsDevice device)
    {
        m_session = session;
        m_pacer = new WindowPacer(session.Clock, Advance);
        m_governor = new QualityGovernor(QualityGovernor.BestQualityOf(device));
        m_watch = new QualityWatch(m_governor, session.Clock, m_pacer);
    }

    public object? Figures { get; private set; }

    double Now => m_session.Clock.GetElapsedTime(0).TotalSeconds;

    public void Show(double pictureSeconds, double seconds)
    {
        (m_pictureSeconds, m_pictures, m_uneven) = (pictureSeconds, 0, 0);
        FrameLoop.Remove(FrameStep.Drawing, CameraLoop.Draw);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder, Present);
        m_watch.Begin();
        double start = Now;
        while (Now < start + seconds)
        {
            m_pacer.Wait();
            m_pacer.RunRound(GameWindow.DrawInterval);
            m_session.BackgroundWork.Finish();
        }

        m_watch.End();
        FrameLoop.Remove(FrameStep.Drawing, Present);
        FrameLoop.Add(FrameStep.Drawing, DrawingModule.CameraOrder, CameraLoop.Draw);
        FrameLoop.IsDrawing = false;
        Figures = new
        {
            Pictures = Math.Round(m_pictures / (Now - start)),
            Uneven = m_uneven,
            Quality = m_governor.Quality.Name,
        };
    }

    void Advance(double seconds) => m_session.Clock.Advance(TimeSpan.FromSeconds(seconds));

    /// <summary>Holds the game up until the display takes the picture: at a refresh, when the one before has had its time.</summary>
    void Present()
    {
        int steps = DrawQuality.All.TakeWhile(quality => quality != m_governor.Quality).Count();
        Advance(m_pictureSeconds * Math.Pow(CheaperShare, steps));
        double last = m_refreshes, due = last + m_pacer.Pace.Refreshes;
        m_refreshes = Math.Max(Math.Ceiling(Now * Screen.RefreshRate), due);
        Advance(Math.Max(m_refreshes / Screen.RefreshRate - Now, 0));
        if (m_refreshes != due && m_pictures > 0) m_uneven++;
        m_pictures++;
    }
}
