using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>
/// Shows and hides a part of the interface by playing its animations together. It is done when the longest of them is, and
/// notifies all components below by messages: OnAnimationGroupInStart, -InCompleted, -OutStart and -OutCompleted.
/// </summary>
public sealed class AnimationGroup : Component
{
    /// <summary>Lets others reach the group without knowing its scene.</summary>
    [Authored] AnimationGroupReferenceAsset? m_referenceAsset;

    /// <summary>Active unless the group is animated out.</summary>
    [Authored] SceneObject? m_targetCanvasObject;

    [Authored] bool m_initialState;
    [Authored] bool m_startFromFixedState;

    bool m_isIn;

    /// <summary>Plays in whenever the component starts to run, and out when it stops.</summary>
    [Authored] bool m_useEnabledCallbacks;

    /// <summary>If none are named: all on and below this object that don't loop and belong to no other group.</summary>
    [Authored] public List<AnimationBase> Animations { get; } = [];

    [Authored] public AuthoredEvent OnInCompleted { get; } = new();

    [Authored] public AuthoredEvent OnOutCompleted { get; } = new();

    public override void OnCreate()
    {
        if (m_referenceAsset != null) m_referenceAsset.Group = this;
        if (Animations.Count == 0) FindAnimations(Owner);
        foreach (var animation in Animations)
        {
            animation.StartFromFixedState = m_startFromFixedState;
            animation.SetState(m_initialState, notify: false);
        }

        if (Animations.Count > 0)
        {
            // Of several that are equally long, the first counts.
            Animations.MaxBy(static a => a.GetInDuration() + a.InDelay)!.OnInCompleted.Add(OnInAnimationsCompleted);
            Animations.MaxBy(static a => a.GetOutDuration() + a.OutDelay)!.OnOutCompleted.Add(OnOutAnimationsCompleted);
        }

        if (m_targetCanvasObject != null) m_targetCanvasObject.SetActive(m_initialState);
    }

    public override void OnEnable()
    {
        if (m_useEnabledCallbacks) AnimateIn();
    }

    public override void OnDisable()
    {
        if (m_useEnabledCallbacks && m_isIn && !IsDestroyed && !Service.AppIsQuitting) AnimateOut();
    }

    public override void OnDestroy()
    {
        if (m_referenceAsset != null) m_referenceAsset.Group = null;
        KillActiveTweens();
    }

    [Callable]
    public void AnimateIn()
    {
        m_isIn = true;
        foreach (var animation in Animations) animation.AnimateIn();
        if (m_targetCanvasObject != null) m_targetCanvasObject.SetActive(true);
        Owner.SendBelow("OnAnimationGroupInStart");
        if (Animations.Count == 0) OnInAnimationsCompleted();
    }

    [Callable]
    public void AnimateOut()
    {
        m_isIn = false;
        foreach (var animation in Animations) animation.AnimateOut();
        Owner.SendBelow("OnAnimationGroupOutStart");
        if (Animations.Count == 0) OnOutAnimationsCompleted();
    }

    [Callable]
    public void Animate(bool isIn)
    {
        if (isIn) AnimateIn();
        else AnimateOut();
    }

    /// <summary>Shows or hides everything at once.</summary>
    /// <param name="notify">Whether each animation says that it is done.</param>
    /// <param name="notifyGroup">Whether the group sends its messages.</param>
    public void SetState(bool isIn, bool notify, bool notifyGroup)
    {
        m_isIn = isIn;
        KillActiveTweens();
        if (notifyGroup) Owner.SendBelow(isIn ? "OnAnimationGroupInStart" : "OnAnimationGroupOutStart");
        foreach (var animation in Animations) animation.SetState(isIn, notify);
        if (!notifyGroup) return;
        if (isIn) OnInAnimationsCompleted();
        else OnOutAnimationsCompleted();
    }

    [Callable]
    public void SetOut() => SetState(isIn: false, notify: false, notifyGroup: false);

    public async Promise WaitAsync()
    {
        foreach (var animation in Animations) await animation.CurrentTween;
    }

    public void KillActiveTweens()
    {
        foreach (var animation in Animations) animation.CurrentTween.Kill();
    }

    void OnInAnimationsCompleted()
    {
        OnInCompleted.Invoke();
        Owner.SendBelow("OnAnimationGroupInCompleted");
    }

    void OnOutAnimationsCompleted()
    {
        // An animation also reports its end when the in animation replaces it.
        if (m_isIn) return;
        if (m_targetCanvasObject != null) m_targetCanvasObject.SetActive(false);
        OnOutCompleted.Invoke();
        Owner.SendBelow("OnAnimationGroupOutCompleted");
    }

    void FindAnimations(SceneObject o)
    {
        foreach (var component in o.Components)
        {
            if (component is AnimationBase { Loop: false } animation) Animations.Add(animation);
        }

        foreach (var child in o.Children)
        {
            if (child.Get<AnimationGroup>() == null) FindAnimations(child);
        }
    }
}
