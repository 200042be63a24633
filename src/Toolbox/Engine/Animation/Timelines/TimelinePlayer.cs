using Engine.Logging;
using Engine.Loop;

namespace Engine.Animation;

/// <summary>Plays a timeline once, each time its object is activated or on request.</summary>
public sealed class TimelinePlayer : Component
{
    /// <summary>The clips of this playback that aren't over. Each playback has a list of its own.</summary>
    List<Clip> m_clips = [];
    float m_time;

    [Authored] public Timeline Timeline { get; set; } = null!;

    [Authored] public bool PlaysOnEnable { get; set; } = true;

    public bool IsPlaying => m_clips.Count > 0;

    public override void OnEnable()
    {
        if (PlaysOnEnable) Play();
    }

    public override void OnDisable() => Stop();

    /// <summary>Restarts the timeline.</summary>
    [Callable]
    public void Play()
    {
        Stop();
        m_clips = [.. Timeline.Tracks.SelectMany(static track => track.Clips)
            .Select(asset => new Clip(asset, asset.CreatePlayable(Owner)))];
        MoveTo(0);
    }

    /// <summary>Ends the clips that are playing; later ones don't start.</summary>
    [Callable]
    public void Stop()
    {
        var clips = m_clips;
        m_clips = [];
        foreach (var clip in clips)
        {
            if (clip.HasBegun) Call(clip.Behaviour.OnBehaviourPause);
        }
    }

    public override void OnUpdate()
    {
        if (IsPlaying) MoveTo(m_time + Time.Delta);
    }

    void MoveTo(float time)
    {
        m_time = time;

        // A clip may stop its own timeline, or begin it anew.
        var clips = m_clips;
        for (int i = 0; i < clips.Count && clips == m_clips; i++)
        {
            var clip = clips[i];
            if (!clip.HasBegun && clip.Asset.Start <= time)
            {
                clip.HasBegun = true;
                Call(clip.Behaviour.OnBehaviourPlay);
            }

            if (!clip.HasBegun || clip.Asset.End > time || clips != m_clips) continue;
            clips.RemoveAt(i--);
            Call(clip.Behaviour.OnBehaviourPause);
        }
    }

    /// <summary>A clip that throws doesn't stop the others.</summary>
    void Call(Action callback)
    {
        try { callback(); }
        catch (Exception e) { EngineLog.CallbackFailed(callback.Target ?? this, callback.Method.Name, e); }
    }

    sealed class Clip(PlayableAsset asset, PlayableBehaviour behaviour)
    {
        public PlayableAsset Asset { get; } = asset;

        public PlayableBehaviour Behaviour { get; } = behaviour;

        public bool HasBegun { get; set; }
    }
}

/// <summary>Tracks of timed clips, played by a <see cref="TimelinePlayer"/>.</summary>
public sealed class Timeline : DataAsset
{
    [Authored] public List<TimelineTrack> Tracks { get; set; } = [];
}

/// <summary>Clips of a timeline that belong together.</summary>
public class TimelineTrack
{
    [Authored] public List<PlayableAsset> Clips { get; set; } = [];
}
