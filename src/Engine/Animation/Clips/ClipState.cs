namespace Engine.Animation;

/// <summary>One of the clips of a <see cref="ClipPlayer"/>, and how it plays.</summary>
public sealed class ClipState
{
    Playhead m_head;

    internal ClipState(AnimationClip clip) => Clip = clip;

    public AnimationClip Clip { get; }

    public string Name => Clip.Name;

    /// <summary>In seconds, at normal speed.</summary>
    public float Length => Clip.Length;

    /// <summary>The clip takes part in the pose and its time runs.</summary>
    public bool Enabled { get; set; }

    /// <summary>The clip's share of the pose among those that play.</summary>
    public float Weight { get; set; } = 1;

    /// <summary>Negative to play backward.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>In seconds. In a clip that loops it counts on from round to round.</summary>
    public float Time
    {
        get => (float)m_head.Time;
        set => m_head = Playhead.At(value);
    }

    /// <summary>0 is the start of the clip, 1 its end.</summary>
    public float NormalizedTime
    {
        get => Length > 0 ? Time / Length : 0;
        set => Time = value * Length;
    }

    internal bool HasEnded => !Clip.Loops && (Speed < 0 ? m_head.Time <= 0 : Speed > 0 && m_head.Time >= Length);

    internal BoundClip? Bound { get; set; }

    /// <summary>What plays backward begins at the end.</summary>
    internal void Begin()
    {
        Time = Speed < 0 ? Length : 0;
        (Enabled, Weight) = (true, 1);
    }

    internal void Stop()
    {
        Enabled = false;
        Time = 0;
    }

    internal void Advance(double seconds, List<ClipEvent> passed) => m_head.Advance(seconds * Speed, Clip, Clip.Loops, passed);

    internal void Mix(Pose pose)
    {
        if (Bound != null && Weight > 0) pose.Mix(Bound, Clip.Wrap(m_head.Time, Clip.Loops), Weight);
    }
}
