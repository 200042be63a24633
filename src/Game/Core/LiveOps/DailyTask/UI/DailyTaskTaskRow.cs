using System.Numerics;
using Core.UI;
using Engine.Drawing;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyTask;

/// <summary>A task in the list: locked, under way, to be claimed, or ticked off.</summary>
public sealed class DailyTaskTaskRow : Component
{
    [Authored] DailyTaskCard m_card = null!;
    [Authored] Image m_background = null!;
    [Authored] Sprite m_openSprite = null!, m_claimableSprite = null!, m_claimedSprite = null!;

    /// <summary>Pale while the task is locked or claimed.</summary>
    [Authored] CanvasGroup m_face = null!;

    [Authored] SceneObject m_rewards = null!;
    [Authored] SceneObject m_claimButton = null!;
    [Authored] SceneObject m_checkIcon = null!;
    [Authored] SceneObject m_lockRoot = null!;

    /// <summary>On the lock of a task that is done ahead of its day.</summary>
    [Authored] SceneObject m_lockedCompletedView = null!;

    [Authored] RewardHitFeedback m_lockBurst = null!, m_checkBurst = null!;
    [Authored] Feedback? m_unlockFeedback, m_claimFeedback;
    [Authored] float m_paleAlpha = 0.6f, m_checkPopDuration = 0.2f, m_lockShakeDuration = 0.3f, m_lockBreakDuration = 0.3f;

    bool m_holdsLock, m_holdsCheck;

    /// <summary>Raised before the task is paid, while its rewards still stand in the row.</summary>
    public event Action<DailyTaskTaskRow>? ClaimStarted;

    public DailyTaskDefinition Task { get; private set; }

    public DailyTaskCard Card => m_card;

    static DailyTaskService Feature => DailyTaskService.Instance;

    public void Bind(DailyTaskDefinition task)
    {
        Task = task;
        int count = Feature.GetCounter(task.Counter);
        bool isClaimed = Feature.IsTaskClaimed(task.Id);
        bool isLocked = !isClaimed && (m_holdsLock || !Feature.IsStageUnlocked(Feature.FindStageIndex(task.Id)));
        bool isClaimable = !isLocked && Feature.IsTaskClaimable(task);

        m_card.Show(task, count);
        m_card.ProgressBar.Owner.SetActive(!isClaimable);
        m_background.Sprite = isClaimed ? m_claimedSprite : isClaimable ? m_claimableSprite : m_openSprite;
        m_face.Alpha = isLocked || isClaimed ? m_paleAlpha : 1;
        m_rewards.SetActive(!isClaimed);
        m_claimButton.SetActive(isClaimable);
        m_checkIcon.SetActive(isClaimed && !m_holdsCheck);
        m_lockRoot.SetActive(isLocked);
        m_lockedCompletedView.SetActive(task.IsValid && count >= task.Target);
    }

    [Callable]
    public void OnClaimClicked()
    {
        if (!Feature.IsTaskClaimable(Task)) return;
        ClaimStarted?.Invoke(this);
        m_claimFeedback?.Play();
        Feature.ClaimTask(Task.Id);
    }

    /// <summary>Keeps the tick away for so long, and then pops it in.</summary>
    public async Promise DelayCheckRevealAsync(float seconds)
    {
        m_holdsCheck = true;
        await Promise.Wait(seconds);
        if (this == null) return;
        m_holdsCheck = false;
        Bind(Task);
        m_checkIcon.LocalScale = Vector3.Zero;
        m_checkBurst.PlayHitVfx();
        await m_checkIcon.JTScale(Vector3.One, m_checkPopDuration, JTEase.OutBack);
    }

    /// <summary>The lock swells and bursts. Until then the row stays locked.</summary>
    public async Promise PlayUnlockAsync(float startDelay)
    {
        m_holdsLock = true;
        Bind(Task);
        await Promise.Wait(startDelay);
        if (this == null) return;
        await m_lockRoot.JTScale(new Vector3(1.5f), m_lockShakeDuration, JTEase.InBack);
        if (this == null) return;
        (m_holdsLock, m_lockRoot.LocalScale) = (false, Vector3.One);
        Bind(Task);
        m_lockBurst.PlayHitVfx();
        m_unlockFeedback?.Play();
        await Promise.Wait(m_lockBreakDuration);
    }
}
