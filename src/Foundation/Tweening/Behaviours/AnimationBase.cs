using System.Numerics;
using Engine.Objects;
using Foundation.Rendering;

namespace Foundation.Tweening;

/// <summary>
/// Animates one property of an object between a value for when it is shown (in) and one for when it is hidden (out). There is one
/// subclass for each property.
/// </summary>
public abstract class AnimationBase : Component
{
    const string DurationMultiplierKey = "anim_duration_multiplier";

    /// <summary>An animation or a delay of at most this many seconds completes at once.</summary>
    const float ShortestTime = 0.001f;

    FPSRequestHandle m_fpsRequest;

    /// <summary>Starts from the other authored value instead of wherever the property is.</summary>
    [Authored] public bool StartFromFixedState { get; set; }

    /// <summary>Follows every <see cref="AnimationGroup"/> above, without being one of its members.</summary>
    [Authored] public bool UseAnimationGroupBroadcast { get; set; }

    [Authored] public bool Loop { get; set; }

    [Authored] public TweenLoopType LoopType { get; set; } = TweenLoopType.Yoyo;

    /// <summary>Repetitions after the first play; below 0 for ever.</summary>
    [Authored] public int LoopCount { get; set; } = -1;

    /// <summary>Only animations that loop start by themselves.</summary>
    [Authored] public bool StartOnAwake { get; set; } = true;

    [Authored] public float InDuration { get; set; } = 1;

    [Authored] public EaseSelector InEase { get; set; } = JTEase.InOutQuint;

    [Authored] public float InDelay { get; set; }

    [Authored] public float OutDuration { get; set; } = 1;

    [Authored] public EaseSelector OutEase { get; set; } = JTEase.InOutQuint;

    [Authored] public float OutDelay { get; set; }

    [Authored] public AuthoredEvent OnInStarted { get; } = new();

    /// <summary>Also when the animation is replaced by another or ended early.</summary>
    [Authored] public AuthoredEvent OnInCompleted { get; } = new();

    [Authored] public AuthoredEvent OnOutStarted { get; } = new();

    /// <inheritdoc cref="OnInCompleted"/>
    [Authored] public AuthoredEvent OnOutCompleted { get; } = new();

    public TweenHandle CurrentTween { get; private set; }

    static float DurationMultiplier => Config.Get(DurationMultiplierKey, 1f);

    protected virtual JTInterpolation Interpolation => JTInterpolation.Lerp;

    /// <summary>What the animated property belongs to.</summary>
    protected abstract EngineObject? AnimatedObject { get; }

    protected abstract Vector4 InState { get; }

    protected abstract Vector4 OutState { get; }

    /// <summary>Where the in animation begins if it begins at a fixed state.</summary>
    protected abstract Vector4 StartState { get; }

    protected abstract Vector4 CurrentState { get; set; }

    public override void OnCreate()
    {
        if (StartOnAwake && Loop) AnimateIn();
    }

    public override void OnDestroy() => CurrentTween.Kill();

    public void AnimateIn()
    {
        if (!ValidateTarget()) return;
        CurrentTween.Kill();
        if (StartFromFixedState) CurrentState = StartState;
        Animate(InState, GetInDuration(), InEase, InDelay, OnInCompleted);
        OnInStarted.Invoke();
    }

    public void AnimateOut()
    {
        if (!ValidateTarget()) return;
        CurrentTween.Kill();
        if (StartFromFixedState) CurrentState = InState;
        Animate(OutState, GetOutDuration(), OutEase, OutDelay, OnOutCompleted);
        OnOutStarted.Invoke();
    }

    public void Animate(bool isIn)
    {
        if (isIn) AnimateIn();
        else AnimateOut();
    }

    /// <summary>Takes one of the two values at once. An animation that runs goes on.</summary>
    public void SetState(bool isIn, bool notify)
    {
        if (!ValidateTarget()) return;
        CurrentState = isIn ? InState : OutState;
        if (notify) (isIn ? OnInCompleted : OnOutCompleted).Invoke();
    }

    /// <summary>The seconds an animation really takes: the authored ones, stretched by a setting for all animations.</summary>
    public float GetInDuration() => InDuration * DurationMultiplier;

    /// <inheritdoc cref="GetInDuration"/>
    public float GetOutDuration() => OutDuration * DurationMultiplier;

    [Callable]
    void OnAnimationGroupInStart()
    {
        if (!UseAnimationGroupBroadcast) return;
        SetState(isIn: false, notify: false);
        AnimateIn();
    }

    [Callable]
    void OnAnimationGroupOutStart()
    {
        if (!UseAnimationGroupBroadcast) return;
        SetState(isIn: true, notify: false);
        AnimateOut();
    }

    void Animate(Vector4 end, float duration, JTEase ease, float delay, AuthoredEvent onCompleted)
    {
        if (!(duration > ShortestTime))
        {
            CurrentState = end;
            onCompleted.Invoke();
            return;
        }

        // A listener to the end of the last animation may have started another one.
        CurrentTween.Kill();
        if (!Loop) m_fpsRequest = AdaptiveFPSService.Instance.AddFPSRequester(this, FPSMode.High);
        CurrentTween = TweenManager.Instance
            .Add(CurrentState, end, duration, ease, Interpolation, new ContextParams(this),
                static (in c, in _, _, current) => ((AnimationBase)c.Context1!).CurrentState = current, updateImmediately: true)
            .OnKilled(this, onCompleted, static (animation, onCompleted) =>
            {
                animation.m_fpsRequest.Dispose();
                onCompleted.Invoke();
            });
        if (Loop) CurrentTween.SetLoops(LoopType, LoopCount);
        if (delay > ShortestTime) CurrentTween.SetDelay(delay);
    }

    bool ValidateTarget()
    {
        if (AnimatedObject != null) return true;
        string what = ReferenceEquals(AnimatedObject, null) ? "is null" : "is destroyed.";
        Log.Exception(new InvalidOperationException($"AnimateOut ({GetType().Name}) - Target {what}"), this);
        return false;
    }
}
