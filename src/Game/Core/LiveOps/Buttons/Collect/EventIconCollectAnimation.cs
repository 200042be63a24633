using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps;

/// <summary>One pooled icon that pops up beside a menu button and jumps into it. Its column stands still meanwhile.</summary>
public sealed class EventIconCollectAnimation : Component
{
    /// <summary>Seconds after the hit, in which the sparks die down.</summary>
    const float ReturnDelay = 1;

    [Authored] EventIconCollectAnimationConfig m_config = null!;
    [Authored] Image m_iconImage = null!;
    [Authored] ParticleSystem? m_vfx;
    [Authored] SceneObject? m_shineVfx;
    [Authored] float m_spawnDuration = 0.2f;
    [Authored] float m_spawnStartScale = 0.4f;
    [Authored] EaseSelector m_spawnScaleTweenEase = JTEase.OutBack;
    [Authored] float m_jumpScaleDownTargetScale = 0.7f;
    [Authored] float m_targetIconScale = 0.9f;
    [Authored] float m_targetScaleDuration = 0.1f;
    [Authored] JTEase m_targetScaleEase = JTEase.Linear;
    [Authored] Feedback? m_hitFeedback;

    IconAnimator m_target = null!;
    MenuIconSlider? m_lockedColumn;
    bool m_isLeft;

    /// <summary>Beside the target, in the space of the icon's parent.</summary>
    public Vector3 StartLocalPosition =>
        TargetLocalPosition + new Vector3(m_isLeft ? -m_config.SpawnDistance : m_config.SpawnDistance, 0, 0);

    Vector3 TargetLocalPosition => Owner.Parent!.ToLocal(m_target.Icon.Position) with { Z = 0 };

    static bool IsMenuObscured =>
        UIController.Instance != null && (!UIController.Instance.MainUI.IsActive || UIController.Instance.IsAnyBlockingUIShown);

    public float TimeUntilTargetHit => m_spawnDuration + m_config.FlightDuration;

    public override void OnDisable() => ReleaseColumn();

    public void SetIcon(Sprite? icon)
    {
        if (icon != null) m_iconImage.Sprite = icon;
    }

    /// <summary>Lifts the icon out of the target's column, which would clip it.</summary>
    public void SetTarget(IconAnimator target, bool isLeft)
    {
        (m_target, m_isLeft) = (target, isLeft);
        ReleaseColumn();
        m_lockedColumn = MenuIconSlider.LiftCollectBurst(Owner, target.Icon);
        if (m_lockedColumn != null) m_lockedColumn.AcquireCollectLock();
    }

    /// <summary>Flies from where it stands, and is over at the hit. However it ends, the icon goes back to its pool.</summary>
    public async Promise PlayAnimationAsync(bool shouldPlayVfx = true)
    {
        try
        {
            await PopUpAsync();
            if (this == null || m_target == null) return;
            var points = m_config.GetFlightPath(Owner.LocalPosition.AsVector2(), TargetLocalPosition.AsVector2());
            _ = Owner.JTScale(new Vector3(m_jumpScaleDownTargetScale), m_config.FlightDuration, JTEase.InQuad);
            await Owner.JTLocalPath(new TweenPathData(points, TweenPathDurationMode.DistanceBased), m_config.FlightDuration,
                m_config.FlightEase);
            if (this != null && m_target != null) Hit(shouldPlayVfx);
        }
        finally
        {
            ReleaseColumn();
            ReturnToPoolAsync().Forget();
        }
    }

    async Promise PopUpAsync()
    {
        m_iconImage.SetAlpha(0);
        m_shineVfx.SetActiveIfPresent(true);
        Owner.LocalScale = new Vector3(m_spawnStartScale);
        _ = m_iconImage.JTAlpha(1, m_spawnDuration / 2, JTEase.Linear);
        await Owner.JTScale(Vector3.One, m_spawnDuration, m_spawnScaleTweenEase);
    }

    void Hit(bool shouldPlayVfx)
    {
        m_iconImage.SetAlpha(0);
        m_shineVfx.SetActiveIfPresent(false);
        m_target.PlayScaleAnimationYoyoAsync(m_targetIconScale, m_targetScaleDuration, m_targetScaleEase).Forget();
        if (!Owner.IsActive) return;
        if (shouldPlayVfx && m_vfx != null) m_vfx.Play();
        if (!IsMenuObscured) m_hitFeedback?.Play();
    }

    async Promise ReturnToPoolAsync()
    {
        await Promise.Wait(ReturnDelay);
        if (this != null) PrefabPool.TryReturnInstance(Get<PoolObject>());
    }

    void ReleaseColumn()
    {
        if (m_lockedColumn != null) m_lockedColumn.ReleaseCollectLock();
        m_lockedColumn = null;
    }
}
