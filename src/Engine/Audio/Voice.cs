namespace Engine.Audio;

/// <summary>
/// A playing clip. The main thread changes it and the audio thread reads and advances it, both under the mixer's lock.
/// </summary>
sealed class Voice
{
    public Playhead Head = new() { Pitch = 1 };
    public float Volume = 1;

    /// <summary>Plays on at full strength whatever the game's volume, and while the game is silenced.</summary>
    public bool IgnoresOutput;

    /// <summary>Where it waits to be played; null while it is silent or shares the music's queue.</summary>
    public ISoundQueue? Queue;

    /// <summary>The sound that was interrupted last. It fades out within a block: a cut would click.</summary>
    Playhead m_tail;
    float m_tailVolume;

    /// <summary>The sample of the mixer's clock at which the voice begins.</summary>
    long m_startsAt;
    long m_pausedAt;

    /// <summary>
    /// The volume at the end of the last block, from which the next one glides: jumps would click, too. Negative before the
    /// first.
    /// </summary>
    float m_heard;
    bool m_hasBegun;

    public bool IsPlaying { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>There is something to mix, if only the end of what was interrupted.</summary>
    public bool IsAudible => m_tailVolume > 0 || (IsPlaying && !IsPaused);

    /// <summary>From the start of the clip, at a time of the mixer's clock.</summary>
    public void Begin(long startsAt)
    {
        BreakOff();
        (Head.Position, m_startsAt, IsPlaying, IsPaused) = (0, startsAt, true, false);
        (m_heard, m_hasBegun) = (-1, true);
    }

    /// <summary>True once after each beginning.</summary>
    public bool TakeBeginning()
    {
        bool hasBegun = m_hasBegun;
        m_hasBegun = false;
        return hasBegun;
    }

    public void Stop()
    {
        BreakOff();
        IsPlaying = false;
        Head.Position = 0;
    }

    public void Pause(long now)
    {
        if (IsPaused) return;
        BreakOff();
        (IsPaused, m_pausedAt) = (true, now);
    }

    /// <summary>What had not begun yet begins later by the length of the pause.</summary>
    public void Resume(long now)
    {
        if (!IsPaused) return;
        IsPaused = false;
        if (m_startsAt > m_pausedAt) m_startsAt += now - m_pausedAt;
    }

    /// <summary>The sample of the mixer's clock that follows the clip's last one.</summary>
    public long EndsAt(long now) => IsPlaying && Head.Clip != null
        ? Math.Max(m_startsAt, now) + (long)Math.Ceiling((Head.Clip.Length - Head.Position) / Head.Speed)
        : now;

    /// <summary>Adds the voice to a block of stereo samples that begins at the given time.</summary>
    public void Mix(Span<float> block, long time, float outputVolume)
    {
        FadeOut(block);
        if (!IsPlaying || IsPaused) return;
        int first = (int)Math.Clamp(m_startsAt - time, 0, block.Length / 2);
        if (2 * first == block.Length) return;
        float volume = Math.Min(Volume, 1) * (IgnoresOutput ? 1 : outputVolume);
        IsPlaying = Head.Mix(block[(2 * first)..], m_heard < 0 ? volume : m_heard, volume);
        m_heard = volume;
        if (!IsPlaying) Head.Position = 0;
    }

    /// <summary>Adds the end of what was interrupted.</summary>
    public void FadeOut(Span<float> block)
    {
        if (m_tailVolume <= 0) return;
        m_tail.Mix(block, m_tailVolume, 0);

        // A piece of music that has been given back must not be kept in memory.
        (m_tail, m_tailVolume) = (default, 0);
    }

    void BreakOff()
    {
        if (!IsPlaying || IsPaused || m_heard <= 0) return;
        (m_tail, m_tailVolume) = (Head, m_heard);
        m_heard = 0;
    }
}
