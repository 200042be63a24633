using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps;

/// <summary>
/// One pooled icon that pops up beside a menu button and jumps into it. Its column stands still meanwhile. The setters apply to
/// one flight only, except for the sprites.
/// </summary>
public sealed partial class EventIconCollectAnimation : Component
{
    static EventIconCollectAnimationConfig? s_fallbackConfig;

    [Authored] EventIconCollectAnimationConfig? m_config;
    [Authored] Image? m_iconImage, m_iconStrokeImage;

    /// <summary>Without one, a later icon lies above an earlier one by their order as siblings.</summary>
    [Authored] SortingGroup? m_sortingGroup;

    [Authored] int m_baseSortingGroupOrder = 20;

    /// <summary>Added to the durations that callers wait for; the flight itself doesn't pause.</summary>
    [Authored] float m_stopDurationBeforeJump = 0.1f;

    FlightOptions m_next = new();
    MenuIconSlider? m_lockedColumn;

    public EventIconCollectAnimationConfig Config => m_config != null ? m_config : FallbackConfig();

    /// <summary>All positions of a flight are local to this.</summary>
    public SceneObject? AnimationSpace => Owner.Parent;

    /// <summary>Beside the icon of the target's button.</summary>
    public Vector3 StartLocalPosition => Beside(m_next.Target.Animator.Icon, m_next.Target.IsLeft);

    float SpawnDuration => MathF.Max(m_fadeTweenData.Duration, m_spawnScaleTweenDuration);

    /// <summary>From the take-off until the icon is gone.</summary>
    float JumpDuration => m_fadeOutOnReachTarget
        ? m_fadeTweenData.TotalDuration
        : MathF.Max(Config.FlightDuration, m_jumpScaleDownTweenData.TotalDuration);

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
