namespace Engine.Animation;

/// <summary>The playback position of a clip, in seconds. It keeps growing while the clip loops.</summary>
struct Playhead
{
    bool m_hasMoved;

    public double Time { get; private set; }

    /// <summary>Where it was before it last moved.</summary>
    public double Before { get; private set; }

    public static Playhead At(double time) => new() { Time = time };

    public void Advance(double seconds, AnimationClip? clip, bool loops, List<ClipEvent> passed)
    {
        // An event at the very start belongs to the first frame.
        Before = m_hasMoved ? Time : Math.BitDecrement(Time);
        m_hasMoved = true;
        Time += seconds;
        if (clip != null) clip.AddEvents(Before, Time, loops, passed);
    }
}
