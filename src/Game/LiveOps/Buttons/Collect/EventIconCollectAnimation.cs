using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.ParticleSystems;

namespace Core.LiveOps;

/// <summary>
/// One pooled icon that pops up beside a menu button and jumps into it. Its column stands still meanwhile. The setters apply to
/// one flight only, except for the sprites.
/// </summary>
public sealed class EventIconCollectAnimation : Component
{
    /// <summary>Seconds after the hit, in which the sparks die down.</summary>
    const float ReturnDelay = 1;

    [Authored] EventIconCollectAnimationConfig? m_config;
    [Authored] Image? m_iconImage, m_iconStrokeImage;

    /// <summary>Without one, a later icon lies above an earlier one by their order as siblings.</summary>
    [Authored] SortingGroup? m_sortingGroup;

    [Authored] int m_baseSortingGroupOrder = 20;

    /// <summary>Added to the durations that callers wait for; the flight itself doesn't pause.</summary>
    [Authored] float m_stopDurationBeforeJump = 0.1f;

    [Authored] float m_startRotation;
    [Authored] float m_spawnStartScale = 0.4f, m_spawnTargetScale = 1, m_spawnScaleTweenDuration;
    [Authored] EaseSelector m_spawnScaleTweenEase = JTEase.Linear;

    /// <summary>The fade-in, and with its delay from the take-off the fade-out.</summary>
    [Authored] TweenData m_fadeTweenData = new();

    [Authored] bool m_fadeOutOnReachTarget;
    [Authored] TweenData m_jumpScaleDownTweenData = new();
    [Authored] float m_jumpScaleDownTargetScale = 0.95f;
    [Authored] float m_targetIconScale = 0.9f, m_targetScaleDuration = 0.1f;
    [Authored] JTEase m_targetScaleEase = JTEase.Linear;
    [Authored] SceneObject? m_shineVfx;
    [Authored] float m_shineVfxShowDelay, m_shineVfxShowDuration;
    [Authored] ParticleSystem? m_vfx;
    [Authored] Feedback? m_hitFeedback;

    static EventIconCollectAnimationConfig? s_fallbackConfig;
    FlightOptions m_next = new();
    MenuIconSlider? m_lockedColumn;

    /// <summary>Version of the running shine; an older one leaves the object alone.</summary>
    int m_shineRun;

    public EventIconCollectAnimationConfig Config => m_config != null ? m_config : FallbackConfig();

    /// <summary>All positions of a flight are local to this.</summary>
    public SceneObject? AnimationSpace => Owner.Parent;

    /// <summary>Beside the icon of the target's button.</summary>
    public Vector3 StartLocalPosition => Beside(m_next.Target.Animator.Icon, m_next.Target.IsLeft);

    static bool IsMenuObscured =>
        UIController.Instance != null && (!UIController.Instance.MainUI.IsActive || UIController.Instance.IsAnyBlockingUIShown);

    float SpawnDuration => MathF.Max(m_fadeTweenData.Duration, m_spawnScaleTweenDuration);

    /// <summary>From the take-off until the icon is gone.</summary>
    float JumpDuration => m_fadeOutOnReachTarget
        ? m_fadeTweenData.TotalDuration
        : MathF.Max(Config.FlightDuration, m_jumpScaleDownTweenData.TotalDuration);

    IEnumerable<Image> Images => new[] { m_iconStrokeImage, m_iconImage }.OfType<Image>();

    public override void OnEnable() => m_shineVfx.SetActiveIfPresent(false);

    public override void OnDisable()
    {
        ReleaseColumn();
        m_shineRun++;
        m_shineVfx.SetActiveIfPresent(false);
    }

    /// <summary>Lifts the icon out of the target's column, which would clip it.</summary>
    public void SetTarget(IconAnimator target, SceneObject targetTransform, bool isLeft)
    {
        m_next.Target = new EventIconAnimationTarget(target, targetTransform, isLeft);
        ReleaseColumn();
        m_lockedColumn = MenuIconSlider.LiftCollectBurst(Owner, targetTransform);
        if (m_lockedColumn != null) m_lockedColumn.AcquireCollectLock();
    }

    /// <summary>An image whose sprite isn't given keeps its own.</summary>
    public void SetIcon(Sprite? icon, Sprite? stroke = null)
    {
        if (m_iconImage != null && icon != null) m_iconImage.Sprite = icon;
        if (m_iconStrokeImage != null && stroke != null) m_iconStrokeImage.Sprite = stroke;
    }

    public void SetCustomSelfScale(float scale) => m_next.SelfScale = scale;

    /// <summary>The scale that the button pulses to.</summary>
    public void SetCustomTargetScale(float targetScale) => m_next.TargetScale = targetScale;

    /// <summary>Bursts in place of the icon's own effect: at the target, or where it stands.</summary>
    public void SetCustomVfx(ParticleSystem vfx, bool burstAtSelfPosition) =>
        (m_next.Vfx, m_next.BurstsAtSelfPosition) = (vfx, burstAtSelfPosition);

    /// <summary>The icon starts where it stands, even if the flight is told to reset its position.</summary>
    public void SetUseSelfPosition(bool useSelfPosition) => m_next.UsesSelfPosition = useSelfPosition;

    public void SetIconScaleAnimationEnabled(bool isEnabled) => m_next.PulsesTarget = isEnabled;

    public void SetMuteVibrationWhenMenuObscured(bool mute) => m_next.IsMutedWhenObscured = mute;

    /// <summary>The object is returned to its pool a moment after the flight, however that ends.</summary>
    public void SetPoolObject(PoolObject poolObject) => m_next.PoolObject = poolObject;

    /// <summary>An icon in front flies above all others of its burst, still below their count.</summary>
    /// <param name="sortingLayer">Not applied: the icon stays on the layer of its button.</param>
    /// <param name="sortingOrder">Not applied either.</param>
    public void SetCanvasSorting(bool isFront, string sortingLayer, int sortingOrder) => m_next.IsInBurst = !isFront;

    public void SetOnAnimationCompleted(Action callback) => m_next.Completed = callback;

    /// <summary>Called at the arrival, whether the button pulses or not.</summary>
    public void SetOnIconScaleAnimationPlayed(Action callback) => m_next.Arrived = callback;

    public void SetOnVfxPlayed(Action callback) => m_next.VfxPlayed = callback;

    public float GetTimeUntilTargetHit() => SpawnDuration + Config.FlightDuration;

    public float GetDuration() => m_stopDurationBeforeJump + SpawnDuration + JumpDuration;

    public float GetEventIconAnimationStartDelay() => m_stopDurationBeforeJump + m_jumpScaleDownTweenData.TotalDuration;

    /// <summary>The sorting of a text that lies above all icons of a burst.</summary>
    public (int Layer, int Order) GetEventTextSorting(int visibleItemCount) =>
        (m_sortingGroup != null ? m_sortingGroup.SortingLayer : 0, m_baseSortingGroupOrder + visibleItemCount + 1);

    public void PlayAnimation(bool resetPosition) => PlayAnimationAsync(0, 1, resetPosition, shouldPlayVfx: false).Forget();

    /// <summary>Flies as one icon of a burst; completes at the hit.</summary>
    /// <param name="resetPosition">False to start where the caller has put it.</param>
    public async Promise PlayAnimationAsync(int itemIndex, int itemCount, bool resetPosition, bool shouldPlayVfx)
    {
        (var flight, m_next) = (m_next, new FlightOptions());
        try
        {
            if (resetPosition && !flight.UsesSelfPosition)
                Owner.LocalPosition = Beside(flight.Target.TargetTransform, flight.Target.IsLeft);
            if (m_sortingGroup != null)
                m_sortingGroup.SortingOrder = m_baseSortingGroupOrder + (flight.IsInBurst ? itemIndex - itemCount : 0);
            PopUp(flight.SelfScale);
            await Promise.Wait(SpawnDuration);
            if (this == null || flight.Target.TargetTransform == null) return;

            Jump(flight);
            ArriveAsync(flight, shouldPlayVfx).Forget();
            await Promise.Wait(JumpDuration);
            if (this != null) Hit(flight);
        }
        finally
        {
            ReleaseColumn();
            if (flight.PoolObject != null) ReturnToPoolAsync(flight.PoolObject).Forget();
        }
    }

    static async Promise ReturnToPoolAsync(PoolObject poolObject)
    {
        await Promise.Wait(ReturnDelay);
        if (poolObject != null) PrefabPool.TryReturnInstance(poolObject);
    }

    EventIconCollectAnimationConfig FallbackConfig()
    {
        if (s_fallbackConfig != null) return s_fallbackConfig;
        Log.Error($"[EventIconCollectAnimation] '{Owner.Name}' has no EventIconCollectAnimationConfig assigned; flying on " +
            "built-in defaults. Assign the shared asset on CollectIcon.xml.", this);
        return s_fallbackConfig = new EventIconCollectAnimationConfig();
    }

    Vector3 LocalPositionOf(SceneObject place) =>
        (AnimationSpace != null ? AnimationSpace.ToLocal(place.Position) : place.Position) with { Z = 0 };

    Vector3 Beside(SceneObject place, bool isLeft) =>
        LocalPositionOf(place) + new Vector3(isLeft ? -Config.SpawnDistance : Config.SpawnDistance, 0, 0);

    void ReleaseColumn()
    {
        if (m_lockedColumn != null) m_lockedColumn.ReleaseCollectLock();
        m_lockedColumn = null;
    }

    void PopUp(float scale)
    {
        Owner.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, float.DegreesToRadians(m_startRotation));
        Owner.LocalScale = new Vector3(scale * m_spawnStartScale);
        Owner.JTScale(new Vector3(scale * m_spawnTargetScale), m_spawnScaleTweenDuration, m_spawnScaleTweenEase);
        foreach (var image in Images)
        {
            image.Owner.SetActive(true);
            image.Color = Color.White with { A = 0 };
            image.JTAlpha(1, m_fadeTweenData.Duration, m_fadeTweenData.Ease);
        }

        if (m_shineVfx != null && Owner.IsActive) ShineAsync(m_shineVfx, ++m_shineRun).Forget();
    }

    async Promise ShineAsync(SceneObject shine, int run)
    {
        await Promise.Wait(m_shineVfxShowDelay);
        if (run != m_shineRun) return;
        shine.SetActive(true);
        await Promise.Wait(m_shineVfxShowDuration);
        if (run == m_shineRun) shine.SetActive(false);
    }

    void Jump(FlightOptions flight)
    {
        if (!flight.IsInBurst && m_sortingGroup == null) RiseAboveOtherIcons();
        var points =
            Config.GetFlightPath(Owner.LocalPosition.AsVector2(), LocalPositionOf(flight.Target.TargetTransform).AsVector2());
        var path = new TweenPathData(points, TweenPathDurationMode.DistanceBased);
        Owner.FlyAlong(path, flight.Target.TargetTransform, Config.FlightDuration, Config.FlightEase);

        var (shrink, fade) = (m_jumpScaleDownTweenData, m_fadeTweenData);
        Owner.JTScale(new Vector3(flight.SelfScale * m_jumpScaleDownTargetScale), shrink.Duration, shrink.Ease)
            .SetDelay(shrink.StartDelay);
        if (!m_fadeOutOnReachTarget) return;
        foreach (var image in Images) image.JTAlpha(0, fade.Duration, fade.Ease).SetDelay(fade.StartDelay);
    }

    void RiseAboveOtherIcons()
    {
        if (AnimationSpace == null) return;
        var siblings = AnimationSpace.Children.ToArray();
        Owner.SiblingIndex = Array.FindLastIndex(siblings, static other => other.Get<EventIconCollectAnimation>() != null);
    }

    async Promise ArriveAsync(FlightOptions flight, bool shouldPlayVfx)
    {
        var (button, target) = (flight.Target.Animator, flight.Target.TargetTransform);
        await Promise.Wait(Config.FlightDuration);
        if (this == null) return;
        if (flight.PulsesTarget && button != null)
            button.ResetAndScaleAnimationYoyoAsync(
                flight.TargetScale ?? m_targetIconScale, m_targetScaleDuration, m_targetScaleEase).Forget();
        flight.Arrived?.Invoke();
        if (!shouldPlayVfx) return;

        if (flight.Vfx != null)
        {
            bool staysPut = flight.BurstsAtSelfPosition || target == null;
            flight.Vfx.BurstAt(staysPut ? flight.Vfx.Owner.Position : target!.Position, random: true);
        }
        else if (m_vfx != null && Owner.IsActive) m_vfx.Play();
        flight.VfxPlayed?.Invoke();
    }

    void Hit(FlightOptions flight)
    {
        foreach (var image in Images) image.Owner.SetActive(false);
        if (Owner.IsActive && !(flight.IsMutedWhenObscured && IsMenuObscured)) m_hitFeedback?.Play();
        ReleaseColumn();
        flight.Completed?.Invoke();
    }

    sealed class FlightOptions
    {
        public EventIconAnimationTarget Target;
        public float SelfScale = 1;
        public float? TargetScale;
        public ParticleSystem? Vfx;
        public PoolObject? PoolObject;
        public bool PulsesTarget = true, IsInBurst = true, BurstsAtSelfPosition, UsesSelfPosition, IsMutedWhenObscured;
        public Action? Arrived, VfxPlayed, Completed;
    }
}

/// <summary>Where an <see cref="EventIconCollectAnimation"/> flies to.</summary>
/// <param name="Animator">The button's animator, which pulses at the arrival.</param>
/// <param name="IsLeft">The icon starts on the left of the target.</param>
public readonly record struct EventIconAnimationTarget(IconAnimator Animator, SceneObject TargetTransform, bool IsLeft);

/// <summary>The authored timing of one tween, in seconds.</summary>
public sealed class TweenData
{
    [Authored] public float Duration { get; set; }

    [Authored] public JTEase Ease { get; set; } = JTEase.Linear;

    [Authored] public float StartDelay { get; set; }

    public float TotalDuration => StartDelay + Duration;
}
