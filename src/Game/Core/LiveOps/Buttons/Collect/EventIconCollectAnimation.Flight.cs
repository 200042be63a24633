using System.Numerics;
using Engine.Drawing;
using Engine.Maths;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.ParticleSystems;

namespace Core.LiveOps;

/// <summary>The flight: the icon pops up, jumps along an arc while it shrinks, and is gone in a burst.</summary>
public sealed partial class EventIconCollectAnimation
{
    /// <summary>Seconds after the hit, in which the sparks die down.</summary>
    const float ReturnDelay = 1;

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

    /// <summary>Version of the running shine; an older one leaves the object alone.</summary>
    int m_shineRun;

    static bool IsMenuObscured =>
        UIController.Instance != null && (!UIController.Instance.MainUI.IsActive || UIController.Instance.IsAnyBlockingUIShown);

    IEnumerable<Image> Images => new[] { m_iconStrokeImage, m_iconImage }.OfType<Image>();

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
        Owner.JTLocalPath(new TweenPathData(points, TweenPathDurationMode.DistanceBased), Config.FlightDuration, Config.FlightEase);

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
        var (button, landing) = (flight.Target.Animator, flight.Target.TargetTransform.Position);
        await Promise.Wait(Config.FlightDuration);
        if (this == null) return;
        if (flight.PulsesTarget && button != null)
            button.ResetAndScaleAnimationYoyoAsync(
                flight.TargetScale ?? m_targetIconScale, m_targetScaleDuration, m_targetScaleEase).Forget();
        flight.Arrived?.Invoke();
        if (!shouldPlayVfx) return;

        if (flight.Vfx != null) flight.Vfx.BurstAt(flight.BurstsAtSelfPosition ? flight.Vfx.Owner.Position : landing, random: true);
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
}
