using Core.Events;
using Engine.Loop;

namespace Core.UI;

/// <summary>
/// Slides a bar or a column of buttons off its edge of the screen on request. It comes back when every requester has released it.
/// </summary>
public sealed class AnimatedUIVisibility
    : Component, IEventHandler<UIAnimateOutRequestEvent>, IEventHandler<UIAnimateInRequestEvent>
{
    const string DefaultSource = "default";

    /// <summary>A slide that takes this many times its duration is forced to finish.</summary>
    const float StallCapMultiplier = 10;

    static readonly List<AnimatedUIVisibility> s_enabled = [];

    [Authored] UIEdge m_edge = UIEdge.All;

    /// <summary>Defaults to all animations on the same object.</summary>
    [Authored] List<AnimationBase> m_animations = [];

    [Authored] bool m_snapToInValueWhenShown = true;

    readonly HashSet<string> m_hideSources = [];
    float m_animationSecondsLeft;
    double m_stallDeadline;

    [Authored] public AuthoredEvent OnShown { get; } = new();

    [Authored] public AuthoredEvent OnHidden { get; } = new();

    public UIVisibilityState State { get; private set; }

    public bool IsVisible => State is UIVisibilityState.In or UIVisibilityState.AnimatingIn;

    /// <summary>Flights wait for this to end, so that they aim at counters that have arrived.</summary>
    public static bool AnyAnimatingIn(UIEdge edges = UIEdge.None)
    {
        foreach (var surface in s_enabled)
        {
            if (surface.State == UIVisibilityState.AnimatingIn && surface.IsAddressedBy(edges)) return true;
        }

        return false;
    }

    public override void OnCreate()
    {
        if (m_animations.Count == 0) Owner.GetAll(m_animations);
        if (m_animations.Count > 0) return;
        Log.Error($"[AnimatedUIVisibility] '{Owner.Name}' has no animations to drive - hide requests would be ignored. "
            + "Add an AnchoredPositionAnimation.", this);
    }

    public override void OnEnable()
    {
        s_enabled.Add(this);
        Service.EventManager.AddListener<UIAnimateOutRequestEvent>(this);
        Service.EventManager.AddListener<UIAnimateInRequestEvent>(this);
    }

    public override void OnUpdate()
    {
        if (State is UIVisibilityState.In or UIVisibilityState.Out) return;
        m_animationSecondsLeft -= TimeUtility.ClampedDeltaTime;
        bool isStalled = Time.UnscaledNow >= m_stallDeadline;
        if (m_animationSecondsLeft > 0 && !isStalled) return;
        Arrive(IsVisible, snap: isStalled || (IsVisible && m_snapToInValueWhenShown));
    }

    /// <summary>A request of a screen that is gone must not keep the surface hidden.</summary>
    public override void OnDisable()
    {
        s_enabled.Remove(this);
        Service.EventManager.RemoveListener<UIAnimateOutRequestEvent>(this);
        Service.EventManager.RemoveListener<UIAnimateInRequestEvent>(this);
        if (State != UIVisibilityState.In) ForceIn(instant: true);
    }

    public void OnEventReceived(ref UIAnimateOutRequestEvent request)
    {
        if (IsAddressedBy(request.Edges)) AnimateOut(request.SourceId, request.Instant);
    }

    public void OnEventReceived(ref UIAnimateInRequestEvent request)
    {
        if (IsAddressedBy(request.Edges)) AnimateIn(request.SourceId, request.ClearAllSources, request.Instant, request.Duration);
    }

    public void AnimateOut(string? source, bool instant = false)
    {
        m_hideSources.Add(string.IsNullOrEmpty(source) ? DefaultSource : source);
        if (IsVisible) Move(isIn: false, instant, 0);
    }

    /// <param name="source">Null clears all requests.</param>
    /// <param name="duration">Above 0, it replaces the authored seconds for this slide.</param>
    public void AnimateIn(string? source, bool clearAllSources = false, bool instant = false, float duration = 0)
    {
        if (clearAllSources || string.IsNullOrEmpty(source)) m_hideSources.Clear();
        else m_hideSources.Remove(source);
        if (m_hideSources.Count == 0 && !IsVisible) Move(isIn: true, instant, duration);
    }

    public void ForceIn(bool instant = false)
    {
        m_hideSources.Clear();
        Move(isIn: true, instant, 0);
    }

    bool IsAddressedBy(UIEdge edges) => edges == UIEdge.None || (edges & m_edge) != 0;

    void Move(bool isIn, bool instant, float duration)
    {
        if (instant)
        {
            Arrive(isIn, snap: true);
            return;
        }

        State = isIn ? UIVisibilityState.AnimatingIn : UIVisibilityState.AnimatingOut;
        m_animationSecondsLeft = 0;
        ForEachAnimation(animation =>
            m_animationSecondsLeft = MathF.Max(m_animationSecondsLeft, isIn ? SlideIn(animation, duration) : SlideOut(animation)));
        m_stallDeadline = Time.UnscaledNow + StallCapMultiplier * m_animationSecondsLeft;
    }

    static float SlideIn(AnimationBase animation, float duration)
    {
        float authored = animation.InDuration;
        try
        {
            if (duration > 0) animation.InDuration = duration;
            animation.AnimateIn();
            return animation.InDelay + animation.GetInDuration();
        }
        finally { animation.InDuration = authored; }
    }

    static float SlideOut(AnimationBase animation)
    {
        animation.AnimateOut();
        return animation.OutDelay + animation.GetOutDuration();
    }

    void Arrive(bool isIn, bool snap)
    {
        State = isIn ? UIVisibilityState.In : UIVisibilityState.Out;
        if (snap)
        {
            ForEachAnimation(animation =>
            {
                animation.CurrentTween.Kill();
                animation.SetState(isIn, notify: false);
            });
        }

        (isIn ? OnShown : OnHidden).Invoke();
    }

    void ForEachAnimation(Action<AnimationBase> step)
    {
        foreach (var animation in m_animations)
        {
            if (animation == null) continue;
            try { step(animation); }
            catch (Exception exception) { Log.Exception(exception, animation); }
        }
    }
}

/// <summary>The state of an <see cref="AnimatedUIVisibility"/>.</summary>
public enum UIVisibilityState
{
    In,
    AnimatingIn,
    AnimatingOut,
    Out,
}
