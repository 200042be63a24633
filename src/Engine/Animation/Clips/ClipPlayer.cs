using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// Plays one clip at a time, forward or backward, or shows a moment of one. It writes only while a clip plays, and the last values
/// stay. Deactivating the object stops the clip.
/// </summary>
public sealed class ClipPlayer : AnimationPlayer, ISelfCheck
{
    readonly List<ClipEvent> m_events = [];
    Pose? m_pose;
    AnimationClip? m_playing;
    Playhead m_head;

    /// <summary>The one that plays unless another is asked for.</summary>
    [Authored] public AnimationClip? Clip { get; private set; }

    [Authored] List<AnimationClip> m_clips = [];

    /// <summary>Begins with the default clip whenever the object is switched on.</summary>
    [Authored] public bool PlaysAutomatically { get; set; } = true;

    /// <summary>Negative to play backward.</summary>
    public float Speed { get; set; } = 1;

    public bool IsPlaying => m_playing != null;

    IEnumerable<AnimationClip> Clips => m_clips.Prepend(Clip).OfType<AnimationClip>();

    /// <summary>None if the player has no clip of that name.</summary>
    public AnimationClip? Find(string name) => Clips.FirstOrDefault(clip => clip.Name == name);

    public override void OnEnable()
    {
        base.OnEnable();
        if (PlaysAutomatically && !IsPlaying) Play();
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (!Owner.IsActive) Stop();
    }

    /// <summary>Plays the default clip, if there is one.</summary>
    public void Play()
    {
        if (Clip != null) Play(Clip);
    }

    /// <summary>Plays one of the player's clips from its start, or from its end if the speed is negative.</summary>
    public void Play(AnimationClip clip) =>
        (m_playing, m_head, HasJustBegun) = (clip, Playhead.At(Speed < 0 ? clip.Length : 0), true);

    /// <summary>The object keeps its pose.</summary>
    public void Stop() => m_playing = null;

    /// <summary>Shows a moment of a clip at once.</summary>
    public void Show(AnimationClip clip, double time)
    {
        m_pose ??= new Pose(Clips, Owner);
        m_pose.Begin(atRest: false);
        m_pose.Mix(m_pose.Find(clip)!, clip.Wrap(time, clip.Loops), 1);
        m_pose.Write();
    }

    void ISelfCheck.FindMistakes(Action<string> report) => _ = new Pose(Clips, Owner, report);

    private protected override void Play(float seconds)
    {
        if (m_playing == null) return;
        var clip = m_playing;
        m_head.Advance(seconds * Speed, clip, clip.Loops, m_events);
        Show(clip, m_head.Time);
        if (!clip.Loops && (Speed < 0 ? m_head.Time <= 0 : m_head.Time >= clip.Length)) Stop();
        ClipEvent.DispatchAll(m_events, this);
    }
}
