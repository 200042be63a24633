using Engine.Content;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// Plays single clips by name, forward or backward, or samples one at a given time. It writes only while a clip plays, and the
/// last values stay. Deactivating the object stops all clips.
/// </summary>
public sealed class ClipPlayer : AnimationPlayer, ISelfCheck
{
    readonly List<ClipEvent> m_events = [];
    ClipState[]? m_states;
    Pose? m_pose;

    /// <summary>The one that plays unless another is asked for.</summary>
    [Authored] public AnimationClip? Clip { get; private set; }

    [Authored] List<AnimationClip> m_clips = [];

    /// <summary>Begins with the default clip whenever the object is switched on.</summary>
    [Authored] public bool PlaysAutomatically { get; set; } = true;

    public bool IsPlaying => Array.Exists(States, static s => s.Enabled);

    ClipState[] States =>
        m_states ??= [.. m_clips.Prepend(Clip).OfType<AnimationClip>().Distinct().Select(static c => new ClipState(c))];

    /// <summary>None if the player has no clip of that name.</summary>
    public ClipState? this[string name] => Array.Find(States, s => s.Name == name);

    public override void OnEnable()
    {
        base.OnEnable();
        if (PlaysAutomatically && Clip != null && !IsPlaying) Play();
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (!Owner.IsActive) Stop();
    }

    /// <summary>Plays the default clip. Gives false if there is none.</summary>
    public bool Play() => Clip != null && Play(Clip.Name);

    /// <summary>Plays a clip alone, from its start, or its end if its speed is negative. False if none has that name.</summary>
    public bool Play(string name)
    {
        if (this[name] is not { } state) return false;
        foreach (var other in States)
        {
            if (other != state) other.Stop();
        }

        state.Begin();
        HasJustBegun = true;
        return true;
    }

    /// <summary>Stops and rewinds all clips. The object keeps its pose.</summary>
    public void Stop()
    {
        foreach (var state in States) state.Stop();
    }

    /// <summary>Shows the enabled clips at their present times, at once.</summary>
    public void Sample()
    {
        if (m_pose == null)
        {
            m_pose = new Pose(States.Select(static s => s.Clip), new SceneTargets(Owner));
            foreach (var state in States) state.Bound = m_pose.Find(state.Clip);
        }

        m_pose.Begin(atRest: false);
        foreach (var state in States)
        {
            if (state.Enabled) state.Mix(m_pose);
        }

        m_pose.Write();
    }

    void ISelfCheck.FindMistakes(Action<string> report) =>
        _ = new Pose(States.Select(static s => s.Clip), new SceneTargets(Owner), report);

    private protected override void Play(float seconds)
    {
        if (!IsPlaying) return;
        foreach (var state in States)
        {
            if (state.Enabled) state.Advance(seconds, m_events);
        }

        Sample();
        foreach (var state in States)
        {
            if (state.Enabled && state.HasEnded) state.Stop();
        }

        ClipEvent.DispatchAll(m_events, this);
    }
}
