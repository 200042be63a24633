namespace Engine.Loop;

/// <summary>
/// Turns real time into frames. A frame moves the game by <see cref="Time.MaxDelta"/> at most, so when drawing falls behind,
/// several frames run for one picture and the game keeps up with the clock.
/// </summary>
sealed class FramePacer(TimeProvider clock)
{
    /// <summary>
    /// The longest gap that the game catches up on: eight frames a second, with some margin. Beyond it, the game slows down.
    /// </summary>
    const double LongestCatchUp = 0.15;

    /// <summary>Seconds between two drawn frames of a window without focus.</summary>
    const double BackgroundPause = 0.1;

    long m_lastRound = clock.GetTimestamp();
    double m_sincePicture;

    /// <summary>Seconds by which the game is behind the clock, or ahead of it.</summary>
    double m_behind;

    int m_rounds;

    /// <summary>How long the display shows a picture, while it paces the rounds; otherwise 0.</summary>
    public double PictureSeconds { get; set; }

    public double SecondsSinceRound => SecondsSince(m_lastRound);

    /// <summary>Runs frames for the time since the last round; only the last of them can be drawn.</summary>
    /// <param name="drawInterval">One round in this many is drawn.</param>
    public void RunRound(int drawInterval)
    {
        long start = clock.GetTimestamp();
        double left = Even(clock.GetElapsedTime(m_lastRound, start).TotalSeconds);
        m_lastRound = start;
        m_sincePicture += left;

        // Logic that is too slow by itself can't catch up, and must not delay drawing while it tries.
        // A minimized window has nothing to keep up.
        int frames = App.IsPaused ? 1 : Math.Max((int)Math.Ceiling(Math.Min(left, LongestCatchUp) / Time.MaxDelta), 1);
        double slice = Math.Min(left / frames, Time.MaxDelta);
        (FrameLoop.IsDrawing, FrameLoop.IsCatchingUp) = (false, true);
        for (; frames > 1 && SecondsSince(start) < LongestCatchUp / 2 && !App.QuitRequested; frames--, left -= slice)
            FrameLoop.RunFrame(slice);

        FrameLoop.IsCatchingUp = false;
        FrameLoop.IsDrawing = ++m_rounds >= drawInterval && !App.IsPaused && (App.HasFocus || m_sincePicture >= BackgroundPause);
        FrameLoop.RunFrame(left);
        if (FrameLoop.IsDrawing) (m_rounds, m_sincePicture) = (0, 0);
    }

    /// <summary>
    /// The display shows pictures at even steps, though their rounds begin a little sooner or later. So the game moves by whole
    /// steps too, and makes up for the difference unseen.
    /// </summary>
    double Even(double seconds)
    {
        const double LargestShare = 0.25, CorrectedShare = 0.05;
        double owed = Math.Max(seconds + m_behind, 0);
        double even = PictureSeconds > 0 ? Math.Max(Math.Round(seconds / PictureSeconds), 1) * PictureSeconds : 0;
        double step = Math.Abs(owed - even) < PictureSeconds * LargestShare ? even + (owed - even) * CorrectedShare : owed;
        m_behind = owed - step;
        return step;
    }

    double SecondsSince(long timestamp) => clock.GetElapsedTime(timestamp).TotalSeconds;
}
