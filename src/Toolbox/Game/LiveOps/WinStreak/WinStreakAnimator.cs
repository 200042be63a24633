/*
 * Plays the badge's intro, hands its icon to the HUD's flight effect and grants the bonus moves.
 * GiveMoveRewardWithAnim drives the sequence: StartIntro scales the badge up and starts the
 * delayed shine, then after a hold the flight takes off and Grant runs. The flight reports back
 * through OnFlightEnded, which hides the badge and releases the last wait. Overlapping calls are
 * told apart by m_runId, compared after each wait that precedes the grant.
 */
using System.Numerics;
using Core.Economy;
using Core.Gameplay;
using Core.Gameplay.UI;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;
using Foundation.Tweening;

namespace Core.UI;

/// <summary>Grants the extra balls of a full win streak: a badge grows, shines and flies into the ball counter.</summary>
public sealed class WinStreakAnimator : Component
{
    public const int DefaultRewardMoves = 3;
    const float FlightTimeout = 5;
    const float FallbackIntroScale = 2;

    [Authored] SceneObject? m_rewardObject;
    [Authored] Image? m_moveRewardIcon;
    [Authored] SceneObject? m_shineParticle;
    [Authored] float m_shineParticleDelay;
    [Authored] int m_rewardMoves = DefaultRewardMoves;
    [Authored] float m_scaleDuration = 0.25f;
    [Authored] EaseSelector m_scaleEase = JTEase.OutBack;
    [Authored] float m_holdBeforeTakeoff = 0.35f;

    /// <summary>The height that the icon grows to.</summary>
    [Authored] float m_takeoffBadgeHeight = 309.1768f;

    [Authored] Feedback? m_startFeedback;
    [Authored] Feedback? m_hitMovesFeedback;

    List<ParticleSystem> m_shineSystems = [];
    TweenHandle m_introHandle;
    bool m_flightEnded;
    int m_runId;

    public override void OnCreate()
    {
        // Inactive systems are included because the shine object is switched off until its delay
        // has passed.
        if (m_shineParticle != null) m_shineSystems = m_shineParticle.GetAllBelow<ParticleSystem>(includeInactive: true);
    }

    [Callable]
    public void DebugPlay() => GiveMoveRewardWithAnim().Forget();

    /// <summary>A newer call takes over from one that hasn't granted yet, so the balls come once.</summary>
    public async Promise GiveMoveRewardWithAnim()
    {
        // Raised before the early exit as well, so that an older run still waiting goes stale and
        // doesn't grant a second time.
        int runId = ++m_runId;
        var flight = MovesIconFlightFX.Instance;
        if (flight == null || m_rewardObject == null || m_moveRewardIcon == null)
        {
            Log.Warning("[WinStreak] Reward flight skipped — no MovesIconFlightFX on the HUD or the badge isn't wired; "
                + "the count just steps up.", this);
            Grant();
            return;
        }

        var scale = StartIntro(m_rewardObject, m_moveRewardIcon);
        await Promise.Wait(m_scaleDuration);
        if (IsStale(runId)) return;
        m_introHandle.Kill();
        // The tween may be killed just short of its end, so the final scale is set outright before
        // takeoff.
        m_rewardObject.LocalScale = scale;
        if (m_holdBeforeTakeoff > 0) await Promise.Wait(m_holdBeforeTakeoff);
        if (IsStale(runId)) return;

        m_startFeedback?.Play();
        // Cleared before Play, so that a callback arriving during that call isn't overwritten.
        m_flightEnded = false;
        flight.Play(m_moveRewardIcon, m_moveRewardIcon.Sprite, MovesIconFlightSource.WinStreak, OnFlightEnded).Forget();
        // Granted at takeoff, not on landing, so a flight that fails still pays. Nothing is
        // awaited between the last stale check and this line, so no newer run can slip in.
        Grant();
        foreach (var system in m_shineSystems) system.Stop();
        await Promise.WaitUntil(() => m_flightEnded, FlightTimeout);
    }

    [Callable]
    public void HideReward()
    {
        m_shineParticle.SetActiveIfPresent(false);
        m_rewardObject.SetActiveIfPresent(false);
    }

    bool IsStale(int runId) => this == null || runId != m_runId;

    Vector3 StartIntro(SceneObject badge, Image icon)
    {
        m_introHandle.Kill();
        icon.Enabled = true;
        (badge.LocalPosition, badge.LocalScale) = (Vector3.Zero, Vector3.One);
        badge.SetActive(true);
        m_shineParticle.SetActiveIfPresent(false);
        var scale = new Vector3(IntroScaleFor(m_takeoffBadgeHeight, badge, icon));
        m_introHandle = badge.JTScale(scale, m_scaleDuration, m_scaleEase);
        PlayShineDelayed().Forget();
        return scale;
    }

    /// <summary>The badge's scale at which the icon, as it is drawn, has that height.</summary>
    static float IntroScaleFor(float height, SceneObject badge, Image icon)
    {
        float drawn = icon.Rect.Height;
        // An icon that keeps its aspect may fill only part of its rectangle: a 200 by 100 sprite
        // in a 100 by 100 rectangle is drawn 50 high.
        if (icon.KeepsAspect && icon.Sprite != null && icon.Sprite.DesignSize is { X: > 0, Y: > 0 } sprite)
            drawn = MathF.Min(drawn, icon.Rect.Width * sprite.Y / sprite.X);
        // Dividing the two world scales leaves only the scaling between badge and icon. With a
        // ratio of 1, a drawn height of 50 and a target of 300 give a scale of 6.
        drawn *= badge.LossyScale.Y > 0 ? icon.Owner.LossyScale.Y / badge.LossyScale.Y : 0;
        return height > 0 && drawn > 0 ? height / drawn : FallbackIntroScale;
    }

    async Promise PlayShineDelayed()
    {
        await Promise.Wait(m_shineParticleDelay);
        if (m_shineParticle == null) return;
        m_shineParticle.SetActive(true);
        foreach (var system in m_shineSystems)
        {
            // Particles left from an earlier showing are removed, so the shine starts empty.
            system.Clear();
            system.Play();
        }
    }

    void OnFlightEnded(bool landed)
    {
        // Set for a failed flight too, or the waiting run would sit out its timeout; only a
        // landing plays the hit feedback.
        m_flightEnded = true;
        if (landed) m_hitMovesFeedback?.Play();
        HideReward();
    }

    void Grant() => LevelController.GrantBonusMoves(m_rewardMoves, "win_streak", PaymentMethod.Free);
}
