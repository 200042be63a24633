using Engine.Drawing;
using Engine.Input;
using Engine.Loop;
using Engine.UI;

namespace Driver;

/// <summary>
/// A display and a card that exist only on the driver's clock. The window's own pacer and governor run against them, and nothing is
/// really drawn.
/// </summary>
sealed class SimulatedDisplay
{
    /// <summary>Each cheaper quality takes this share of the time of the one before.</summary>
    const double CheaperShare = 0.6;

    readonly Session m_session;
    readonly WindowPacer m_pacer;
    readonly QualityGovernor m_governor;
    readonly QualityWatch m_watch;
    double m_pictureSeconds, m_hitch, m_refreshes, m_lastPicture;
    int m_pictures, m_uneven;
    bool m_isDrawn;

    public SimulatedDisplay(Session session, GraphicsDevice device)
    {
        m_session = session;
        m_pacer = new WindowPacer(session.Clock, Advance);
        m_governor = new QualityGovernor(QualityGovernor.BestQualityOf(device));
        m_watch = new QualityWatch(m_governor, session.Clock, m_pacer, FinishDrawing);
    }

    public object? Figures { get; private set; }

    /// <summary>The rate that the driver waits for; 0 if it doesn't wait. Null for the one that the system reports.</summary>
    public float? TrueRate { get; set; }

    float Rate => TrueRate ?? Screen.RefreshRate;

    double Now => m_session.Clock.GetElapsedTime(0).TotalSeconds;

    /// <param name="hitch">What one picture in the middle takes longer, in seconds.</param>
    public void Show(double pictureSeconds, double seconds, double hitch)
    {
        (m_pictureSeconds, m_pictures, m_uneven, m_refreshes) = (pictureSeconds, 0, 0, 0);
        FrameLoop.Remove(FrameStep.Drawing, CameraLoop.Draw);
        FrameLoop.Remove(FrameStep.Drawing, Canvases.DrawOverlays);
        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder, Present);
        m_watch.Begin();
        double start = Now;
        while (Now < start + seconds)
        {
            if (hitch > 0 && Now > start + seconds / 2) (m_hitch, hitch) = (hitch, 0);
            m_pacer.Wait();
            m_pacer.RunRound(GameWindow.DrawInterval);
            m_session.BackgroundWork.Finish();
        }

        m_watch.End();
        FrameLoop.Remove(FrameStep.Drawing, Present);
        FrameLoop.Add(FrameStep.Drawing, DrawingModule.CameraOrder, CameraLoop.Draw);
        FrameLoop.Add(FrameStep.Drawing, Canvases.DrawingOrder, Canvases.DrawOverlays);
        FrameLoop.IsDrawing = false;
        Figures = new
        {
            Pictures = Math.Round(m_pictures / (Now - start)),
            Uneven = m_uneven,
            Quality = m_governor.Quality.Name,
        };
    }

    void Advance(double seconds) => m_session.Clock.Advance(TimeSpan.FromSeconds(seconds));

    void FinishDrawing()
    {
        if (m_isDrawn) return;
        int steps = DrawQuality.All.TakeWhile(quality => quality != m_governor.Quality).Count();
        Advance(m_pictureSeconds * Math.Pow(CheaperShare, steps) + m_hitch);
        (m_isDrawn, m_hitch) = (true, 0);
    }

    /// <summary>Holds the game up until the display takes the picture: at a refresh, when the one before has had its time.</summary>
    void Present()
    {
        const double Noticeable = 0.05;
        FinishDrawing();
        m_isDrawn = false;
        if (Rate > 0)
        {
            m_refreshes = Math.Max(Math.Ceiling(Now * Rate), m_refreshes + m_pacer.Pace.Refreshes);
            Advance(Math.Max(m_refreshes / Rate - Now, 0));
        }

        double due = Rate > 0 ? m_pacer.Pace.Refreshes / Rate : m_pacer.Pace.PictureSeconds;
        if (m_pictures > 0 && Math.Abs(Now - m_lastPicture - due) > due * Noticeable) m_uneven++;
        m_lastPicture = Now;
        m_pictures++;
    }
}
