using Engine.Drawing;
using Foundation.Feedbacks;

namespace Core.LiveOps.Traps;

/// <summary>Beside a trap's menu button: shows its ring, and climbs it win by win.</summary>
public sealed class TroubleTrapEventProgressAnimator : ProgressRingAnimator
{
    const int MaxWinsPerAnimation = 64;

    [Authored] TroubleTrapProgressFaceMode m_mode = TroubleTrapProgressFaceMode.AlwaysVisible;
    [Authored] bool m_hideWhileNotJoined = true;
    [Authored] TroubleTrapEventProgressBar m_progressBar = null!;
    [Authored] ParticleSystem? m_completedVfx;
    [Authored] Feedback? m_completedFeedback;
    [Authored] float m_winFillDuration = 0.45f, m_fillStartDelay = 0.15f, m_completedHoldDuration = 0.25f;

    ITrapEvent? m_trap;

    public override bool IsAlwaysVisible => m_mode == TroubleTrapProgressFaceMode.AlwaysVisible;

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
        base.OnDisable();
    }

    /// <param name="fillStartDelay">The authored one if negative.</param>
    /// <param name="minFillDuration">Of the whole climb.</param>
    public async Promise PlayAsync(int fromWins, float fillStartDelay = -1, float minFillDuration = 0)
    {
        if (m_trap == null) return;
        float inSeconds = fillStartDelay < 0 ? m_fillStartDelay : fillStartDelay;
        int run = BeginRun(inSeconds);
        m_progressBar.Snap(fromWins, m_trap.RequiredWins);
        await Promise.Wait(DelayOfClimb(inSeconds));
        if (IsRunCurrent(run)) await ClimbAndDismiss(run, fromWins, minFillDuration);
    }

    /// <summary>The ring waits before wins that the collect has yet to climb.</summary>
    public void ShowLive()
    {
        if (IsPlaying || !IsAlwaysVisible || m_trap == null) return;
        if (m_hideWhileNotJoined && !m_trap.IsJoined)
        {
            HideImmediate();
            return;
        }

        ShowImmediate();
        m_progressBar.Snap(m_trap.PendingCollectProgress ?? m_trap.CurrentProgress, m_trap.RequiredWins);
    }

    async Promise ClimbAndDismiss(int run, int fromWins, float minFillDuration)
    {
        await Animate(run, fromWins, minFillDuration);

        // The run may have been settled during the climb.
        if (await EndRunAsync(run) && !m_trap!.IsJoined) ShowLive();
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
}

/// <summary>When a trap's button shows its ring.</summary>
public enum TroubleTrapProgressFaceMode
{
    /// <summary>Only while a win is played: it fades in, climbs and fades out.</summary>
    Switching,
    AlwaysVisible,
}
