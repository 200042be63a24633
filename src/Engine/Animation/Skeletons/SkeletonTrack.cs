namespace Engine.Animation;

/// <summary>A queue of skeleton animations. Each replaces the previous one without blending.</summary>
sealed class SkeletonTrack
{
    readonly Queue<(BoundClip Clip, bool Loops)> m_next = new();
    BoundClip? m_clip;
    bool m_loops;
    Playhead m_head;

    public bool IsEmpty => m_clip == null;

    public void Clear()
    {
        m_next.Clear();
        m_clip = null;
    }

    public void Play(BoundClip clip, bool loops)
    {
        m_next.Clear();
        (m_clip, m_loops, m_head) = (clip, loops, default);
    }

    public void Queue(BoundClip clip, bool loops)
    {
        if (IsEmpty) Play(clip, loops);
        else m_next.Enqueue((clip, loops));
    }

    public void Advance(double seconds, List<ClipEvent> passed)
    {
        if (m_clip == null) return;
        m_head.Advance(seconds, m_clip.Clip, m_loops, passed);
        float length = m_clip.Clip.Length;
        bool isOver = m_loops && length > 0
            ? Math.Floor(m_head.Time / length) > Math.Floor(m_head.Before / length)
            : m_head.Time >= length;
        if (!isOver || !m_next.TryDequeue(out var next)) return;

        // The time past the end carries over to the next animation.
        double rest = Math.Min(seconds, m_loops ? m_head.Time % length : m_head.Time - length);
        (m_clip, m_loops, m_head) = (next.Clip, next.Loops, default);
        m_head.Advance(rest, m_clip.Clip, m_loops, passed);
    }

    public void Mix(Pose pose)
    {
        if (m_clip != null) pose.Mix(m_clip, m_clip.Clip.Wrap(m_head.Time, m_loops), 1);
    }
}
