using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.Traps;

/// <summary>Beside a trap's menu button: shows its ring, and climbs it win by win. A newer play stops an older one.</summary>
public sealed class TroubleTrapEventProgressAnimator : Component
{
    const int MaxWinsPerAnimation = 64;

    [Authored] TroubleTrapProgressFaceMode m_mode = TroubleTrapProgressFaceMode.AlwaysVisible;
    [Authored] bool m_hideWhileNotJoined = true;
    [Authored] TroubleTrapEventProgressBar m_progressBar = null!;
    [Authored] CanvasGroup m_contentGroup = null!;
    [Authored] ParticleSystem? m_completedVfx;
    [Authored] Feedback? m_completedFeedback;
    [Authored] float m_fadeInDuration = 0.2f, m_fadeOutDuration = 0.25f, m_holdAfterAnimateDuration = 0.6f;
    [Authored] float m_winFillDuration = 0.45f, m_fillStartDelay = 0.15f, m_completedHoldDuration = 0.25f;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;

    ITrapEvent? m_trap;
    TweenHandle m_fadeTween;
    int m_playToken;

    public bool IsPlaying { get; private set; }

    public bool IsAlwaysVisible => m_mode == TroubleTrapProgressFaceMode.AlwaysVisible;

    public override void OnEnable()
    {
        m_trap = Get<ILiveOpsPrioritizedButton>()?.PrioritySource as ITrapEvent;
        HideImmediate();
        if (m_trap == null || !IsAlwaysVisible) return;
        m_trap.Changed += ShowLive;
        ShowLive();
    }

    public override void OnDisable()
    {
        m_trap?.Changed -= ShowLive;
        IsPlaying = false;
        m_playToken++;
        m_fadeTween.Kill();
    }

    /// <param name="fillStartDelay">The authored one if negative.</param>
    /// <param name="minFillDuration">Of the whole climb.</param>
    public async Promise PlayAsync(int fromWins, float fillStartDelay = -1, float minFillDuration = 0)
    {
        if (m_trap == null) return;
        float inSeconds = fillStartDelay < 0 ? m_fillStartDelay : fillStartDelay;
        int run = ShowIn(fromWins, inSeconds);
        await Promise.Wait(IsAlwaysVisible ? inSeconds : MathF.Max(inSeconds, m_fadeInDuration));
        if (IsRunCurrent(run)) await ClimbAndDismiss(run, fromWins, minFillDuration);
    }

    /// <summary>The ring waits before wins that the collect has yet to climb.</summary>
    public void ShowLive()
    {
        if (IsPlaying || !IsAlwaysVisible || m_trap == null) return;
        if (m_hideWhileNotJoined && !m_trap.IsJoined) HideImmediate();
        else ShowFace(m_trap.PendingCollectProgress ?? m_trap.CurrentProgress, alpha: 1);
    }

    bool IsRunCurrent(int run) => IsActiveAndEnabled && run == m_playToken;

    void HideImmediate()
    {
        m_contentGroup.Alpha = 0;
        m_contentGroup.Owner.SetActive(false);
    }

    void ShowFace(int wins, float alpha)
    {
        m_contentGroup.Owner.SetActive(true);
        m_contentGroup.Alpha = alpha;
        m_progressBar.Snap(wins, m_trap!.RequiredWins);
    }

    /// <returns>The token of the new play.</returns>
    int ShowIn(int fromWins, float inSeconds)
    {
        IsPlaying = true;
        ShowFace(fromWins, IsAlwaysVisible ? 1 : 0);
        float duration = inSeconds > 0 ? MathF.Min(inSeconds, m_fadeInDuration) : m_fadeInDuration;
        if (!IsAlwaysVisible) _ = FadeTo(1, duration, MathF.Max(0, inSeconds - duration));
        return ++m_playToken;
    }

    async Promise ClimbAndDismiss(int run, int fromWins, float minFillDuration)
    {
        await Animate(run, fromWins, minFillDuration);
        if (!IsAlwaysVisible && IsRunCurrent(run)) await Promise.Wait(m_holdAfterAnimateDuration);
        if (!IsAlwaysVisible && IsRunCurrent(run)) await FadeTo(0, m_fadeOutDuration, 0);
        if (!IsRunCurrent(run)) return;
        IsPlaying = false;

        // The run may have been settled during the climb.
        if (!IsAlwaysVisible) HideImmediate();
        else if (!m_trap!.IsJoined) ShowLive();
    }

    async Promise Animate(int run, int fromWins, float minFillDuration)
    {
        int target = Math.Max(1, m_trap!.RequiredWins), wins = Math.Clamp(fromWins, 0, target);
        int steps = Math.Min(Math.Min(m_trap.CurrentProgress, target) - wins, MaxWinsPerAnimation);
        if (steps < 1) return;
        float perWin = MathF.Max(MathF.Max(m_winFillDuration, 0.01f), minFillDuration / steps);
        for (; steps > 0; steps--)
        {
            wins++;
            m_progressBar.SetProgress((float)wins / target, wins, animated: true, delay: 0, perWin);
            await m_progressBar.ProgressHandle;
            if (!IsRunCurrent(run)) return;
        }

        if (wins < target) return;
        m_progressBar.SetCompleted();
        if (m_completedVfx != null) m_completedVfx.Play();
        m_completedFeedback?.Play();
        await Promise.Wait(m_completedHoldDuration);
    }

    TweenHandle FadeTo(float alpha, float duration, float delay)
    {
        m_fadeTween.Kill();
        return m_fadeTween = m_contentGroup.JTAlpha(alpha, duration, m_fadeEase).SetDelay(delay);
    }
}
