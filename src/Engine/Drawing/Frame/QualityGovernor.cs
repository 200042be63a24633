namespace Engine.Drawing;

/// <summary>
/// Fits the quality to the machine, by how many pictures of a level come late. It decides when the next level loads, so that
/// nobody sees a change: too many late ones lower the quality by a step, and after some smooth levels a step up is tried again.
/// Only where a level can't be played at all the quality drops at once.
/// </summary>
sealed class QualityGovernor
{
    /// <summary>A picture is late if it took longer than this, in multiples of its time on the display.</summary>
    public const double Late = 1.25;

    /// <summary>In the same measure: too slow to play.</summary>
    const double Unplayable = 2.5;

    /// <summary>Seconds by which unplayable pictures have to outweigh the others before the quality drops at once.</summary>
    const double Patience = 3;

    /// <summary>Picture times are clamped to this, so that a hitch has little weight.</summary>
    const double LongestSample = 0.25;

    /// <summary>The share of late pictures from which on motion looks uneven, and up to which it is smooth.</summary>
    const double Uneven = 0.15, Smooth = 0.05;

    /// <summary>A level with fewer pictures is judged together with the next.</summary>
    const int FewestPictures = 300;

    /// <summary>If even the cheapest quality saves less than this share of a picture's time, something else is slow.</summary>
    const double LeastGain = 0.1;

    /// <summary>Smooth levels before a step up is tried. Each failure multiplies them.</summary>
    const int FirstPause = 2, PauseGrowth = 4;

    readonly DrawQuality m_best;
    int m_pictures, m_late;
    double m_seconds, m_unplayableSeconds;
    int m_pause = FirstPause, m_smoothLevels;
    bool m_isTrial;

    /// <summary>Where the quality began to fall and what a picture took there, until a level is even again.</summary>
    (DrawQuality Quality, double Seconds)? m_descent;

    /// <summary>Lower quality has been found not to help.</summary>
    bool m_keepsLooks;

    /// <param name="best">Where it begins. It never goes beyond.</param>
    public QualityGovernor(DrawQuality best) => Quality = m_best = best;

    public DrawQuality Quality { get; private set; }

    /// <summary>The best quality for a device; software renderers never get the full one.</summary>
    public static DrawQuality BestQualityOf(GraphicsDevice device) => device.IsSoftware ? DrawQuality.Lean : DrawQuality.Full;

    /// <summary>To be called for each picture of a level.</summary>
    /// <param name="seconds">Since the picture before.</param>
    /// <param name="drawingSeconds">The part of them that was spent on drawing and showing it.</param>
    /// <param name="dueSeconds">A picture's time on the display.</param>
    public void Judge(double seconds, double drawingSeconds, double dueSeconds)
    {
        // What the game's logic held up doesn't get faster by drawing less.
        bool isDrawingSlow = drawingSeconds > seconds / 2;
        seconds = Math.Min(seconds, LongestSample);
        m_pictures++;
        m_seconds += seconds;
        if (isDrawingSlow && seconds > dueSeconds * Late) m_late++;
        m_unplayableSeconds = isDrawingSlow && seconds > dueSeconds * Unplayable
            ? m_unplayableSeconds + seconds
            : Math.Max(m_unplayableSeconds - dueSeconds, 0);
        if (m_unplayableSeconds >= Patience && Quality != DrawQuality.All[^1]) StepDown();
    }

    /// <summary>To be called while a level loads.</summary>
    public void BeginLevel()
    {
        if (m_pictures < FewestPictures) return;
        double late = (double)m_late / m_pictures, seconds = m_seconds / m_pictures;
        if (late <= Uneven) RiseAfter(isSmooth: late <= Smooth);
        else if (Quality != DrawQuality.All[^1]) StepDown();
        else if (m_descent is { } start && seconds > start.Seconds * (1 - LeastGain)) (Quality, m_keepsLooks) = (start.Quality, true);
        Forget();
    }

    void StepDown()
    {
        if (m_keepsLooks) return;
        if (m_isTrial) m_pause *= PauseGrowth;
        m_descent ??= (Quality, m_seconds / m_pictures);
        Quality = Quality.Cheaper;
        (m_isTrial, m_smoothLevels) = (false, 0);
        Forget();
    }

    void RiseAfter(bool isSmooth)
    {
        if (m_isTrial) m_pause = FirstPause;
        (m_isTrial, m_descent) = (false, null);
        m_smoothLevels = isSmooth ? m_smoothLevels + 1 : 0;
        if (m_smoothLevels < m_pause || Quality == m_best) return;
        Quality = Quality.Better;
        (m_isTrial, m_smoothLevels) = (true, 0);
    }

    void Forget() => (m_pictures, m_late, m_seconds, m_unplayableSeconds) = (0, 0, 0, 0);
}
