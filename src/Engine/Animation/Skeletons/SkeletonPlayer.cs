using Engine.Logging;
using Engine.Objects;

namespace Engine.Animation;

/// <summary>
/// Plays the animations of a <see cref="Skeleton"/>. A <c>SkeletonRenderer</c> beside it shows the figure in the world, a
/// <see cref="SkeletonGraphic"/> on a canvas. Deactivating the object stops all animations.
/// </summary>
public sealed class SkeletonPlayer : AnimationPlayer
{
    readonly SkeletonTrack m_track = new();
    readonly List<ClipEvent> m_events = [];
    PosedSkeleton? m_figure;
    Pose? m_pose;

    [Authored] public Skeleton Skeleton { get; private set; } = null!;

    /// <summary>Played over and over from the moment the object is switched on, until another one is asked for.</summary>
    [Authored] public string Animation { get; private set; } = "";

    /// <summary>The figure looks different.</summary>
    internal event Action? Posed;

    internal PosedSkeleton Figure => m_figure ??= new PosedSkeleton(Skeleton);

    Pose Pose => m_pose ??= new Pose(Skeleton.Animations.Values, Figure);

    public override void OnEnable()
    {
        base.OnEnable();
        if (Animation.Length > 0 && m_track.IsEmpty) Play(Animation, loops: true);
    }

    public override void OnDisable()
    {
        base.OnDisable();
        if (!Owner.IsActive) m_track.Clear();
    }

    /// <summary>Begins an animation at once and forgets what was waiting. At its end it holds its last pose.</summary>
    public void Play(string animation, bool loops = false)
    {
        if (Find(animation) is not { } clip) return;
        m_track.Play(clip, loops);
        HasJustBegun = true;
    }

    /// <summary>Lets an animation follow when the one before it ends; after one that loops, at the end of its round.</summary>
    public void Queue(string animation, bool loops = false)
    {
        if (Find(animation) is { } clip) m_track.Queue(clip, loops);
    }

    private protected override void Play(float seconds)
    {
        Pose.Begin(atRest: true);
        m_track.Advance(seconds, m_events);
        m_track.Mix(Pose);
        Pose.Write();
        Figure.Update();
        Listeners.Notify(Posed);
        ClipEvent.DispatchAll(m_events, this);
    }

    BoundClip? Find(string animation)
    {
        ThrowIfDead();
        if (Skeleton.Animations.TryGetValue(animation, out var clip)) return Pose.Find(clip);
        EngineLog.Warning($"{Skeleton.Name} has no animation \"{animation}\".", this);
        return null;
    }
}
