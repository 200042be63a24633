/*
 * Couples a state with its playhead and its clip as bound to a pose. Start must come before
 * Advance or either progress, which read the state unchecked.
 */
namespace Engine.Animation;

/// <summary>A playing state and its playback position.</summary>
struct RunningState
{
    BoundClip? m_clip;
    Playhead m_head;

    public AnimatorState? State { get; private set; }

    /// <summary>How often the state has played through; counts on past the end.</summary>
    public readonly double Progress => m_head.Time / State!.Length;

    public readonly double ProgressBefore => m_head.Before / State!.Length;

    /// <summary>
    /// A progress of 0.5 in a state 2 seconds long starts at 1 second.
    /// </summary>
    public void Start(AnimatorState state, double progress, Pose? pose)
    {
        (State, m_head) = (state, Playhead.At(progress * state.Length));
        Bind(pose);
    }

    public void Bind(Pose? pose) => m_clip = pose?.Find(State?.Clip);

    /// <summary>
    /// Time runs forward even at negative speed, and Mix mirrors it; without a clip, no events are
    /// collected.
    /// </summary>
    public void Advance(double seconds, List<ClipEvent> passed) =>
        m_head.Advance(seconds * Math.Abs(State!.Speed), State.Speed < 0 ? null : State.Clip, State.Loops, passed);

    public readonly void Mix(Pose pose, float weight)
    {
        if (m_clip == null || weight <= 0) return;
        float time = m_clip.Clip.Wrap(m_head.Time, State!.Loops);
        pose.Mix(m_clip, State.Speed < 0 ? m_clip.Clip.Length - time : time, weight);
    }
}
