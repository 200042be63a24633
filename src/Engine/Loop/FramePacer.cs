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
    int m_rounds;

    public double SecondsSinceRound => SecondsSince(m_lastRound);

    /// <summary>Runs frames for the time since the last round; only the last of them can be drawn.</summary>
    /// <param name="drawInterval">One round in this many is drawn.</param>
    public void RunRound(int drawInterval)
    {
        long start = clock.GetTimestamp();
        double left = clock.GetElapsedTime(m_lastRound, start).TotalSeconds;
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

    double SecondsSince(long timestamp) => clock.GetElapsedTime(timestamp).TotalSeconds;
}
