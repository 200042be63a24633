/*
 * Moves a controller's current state through time, follows its transitions and mixes the result
 * into a pose. Advance runs the clocks and may call Start, which makes the current state the
 * previous one and begins a blend; Mix then weighs the two. Entering and leaving go to the
 * animator's Note, which queues them for behaviours.
 */
namespace Engine.Animation;

/// <summary>Where an animator stands: its current state, and the previous one during a cross-fade.</summary>
sealed class StateMachine(Animator animator, AnimatorController controller)
{
    RunningState m_now;
    RunningState m_before;
    double m_blend;
    double m_blendSeconds;

    public AnimatorState? State => m_now.State;

    public double Progress => m_now.State != null ? m_now.Progress : 0;

    /// <summary>
    /// False when both are 0, so a start without blend time shows the new state at once and Mix
    /// doesn't divide by zero.
    /// </summary>
    bool IsBlending => m_blend < m_blendSeconds;

    public void Restart()
    {
        // Emptied first, so that Start notes no exit from the old state.
        m_now = m_before = default;
        m_blendSeconds = 0;
        if (controller.States.Count > 0) Start(controller.States[0], 0);
    }

    /// <summary>Called after the clips were rebound to the object, or unbound.</summary>
    public void Bind(Pose? pose)
    {
        m_now.Bind(pose);
        m_before.Bind(pose);
    }

    public void Start(AnimatorState state, double blendSeconds)
    {
        // The exit is noted before the entry. Copying the struct lets the old state run on from
        // its own time; a start during a blend drops the older of the two.
        if (m_now.State != null) animator.Note(m_now.State, hasEntered: false);
        (m_before, m_blend, m_blendSeconds) = (m_now, 0, blendSeconds);
        m_now.Start(state, animator.Pose);
        animator.Note(state, hasEntered: true);
    }

    public void Advance(double seconds, Span<double> parameters, List<ClipEvent> passed)
    {
        if (m_now.State is not { } state) return;
        m_now.Advance(seconds, passed);
        if (IsBlending)
        {
            // Further transitions wait until this blend is over; their triggers stay set.
            m_before.Advance(seconds, passed);
            m_blend += seconds;
            return;
        }

        foreach (var transition in state.Transitions)
        {
            // The first open transition wins, and only its triggers are used up.
            if (!transition.IsOpen(state, m_now.ProgressBefore, m_now.Progress, parameters)) continue;
            transition.UseTriggers(controller, parameters);
            Start(transition.Target!, transition.Blend);
            return;
        }
    }

    public void Mix(Pose pose)
    {
        // 0.1 seconds into a blend of 0.4, the new state weighs 0.25 and the old one 0.75.
        float share = IsBlending ? (float)(m_blend / m_blendSeconds) : 1;
        if (IsBlending) m_before.Mix(pose, 1 - share);
        m_now.Mix(pose, share);
    }
}

/// <summary>A playing state and its playback position.</summary>
struct RunningState
{
    BoundClip? m_clip;
    Playhead m_head;

    public AnimatorState? State { get; private set; }

    /// <summary>How often the state has played through; counts on past the end.</summary>
    public readonly double Progress => m_head.Time / State!.Length;

    public readonly double ProgressBefore => m_head.Before / State!.Length;

    public void Start(AnimatorState state, Pose? pose)
    {
        (State, m_head) = (state, default);
        Bind(pose);
    }

    /// <summary>
    /// Without a pose the clip is null: time still runs, but Mix adds nothing until the next Bind.
    /// </summary>
    public void Bind(Pose? pose) => m_clip = pose?.Find(State?.Clip);

    public void Advance(double seconds, List<ClipEvent> passed) =>
        m_head.Advance(seconds * Math.Abs(State!.Speed), State.Speed < 0 ? null : State.Clip, State.Loops, passed);

    public readonly void Mix(Pose pose, float weight)
    {
        if (m_clip == null || weight <= 0) return;
        float time = m_clip.Clip.Wrap(m_head.Time, State!.Loops);
        // At negative speed, 0.5 seconds into a clip of 2 shows its moment at 1.5.
        pose.Mix(m_clip, State.Speed < 0 ? m_clip.Clip.Length - time : time, weight);
    }
}
