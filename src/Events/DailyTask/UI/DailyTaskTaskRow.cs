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
    [Authored] BreakingLock m_lock = null!;

    /// <summary>On the lock of a task that is done ahead of its day.</summary>
    [Authored] SceneObject m_lockedCompletedView = null!;

    [Authored] RewardHitFeedback m_checkBurst = null!;
    [Authored] ParticleSystem m_taskBarParticle = null!;
    [Authored] Feedback? m_claimFeedback;
    [Authored] float m_paleAlpha = 0.6f, m_checkPopDuration = 0.2f;

    /// <summary>From the start of the lock's break until the row looks open.</summary>
    [Authored] float m_lockBreakStateSwapDelay = 0.2f;

    bool m_holdsLock, m_holdsCheck;
    TweenHandle m_checkTween;

    /// <summary>The lock is updated only on changes, so that a refresh doesn't cut its break animation short.</summary>
    bool? m_showsLock;

    /// <summary>Raised before the task is paid, while its rewards still stand in the row.</summary>
    public event Action<DailyTaskTaskRow>? ClaimStarted;

    public DailyTaskDefinition Task { get; private set; }

    public DailyTaskCard Card => m_card;

    static DailyTaskService Feature => DailyTaskService.Instance;

    public override void OnDestroy() => m_checkTween.Kill();

    public void Bind(DailyTaskDefinition task)
    {
        Task = task;
        int count = Feature.GetCounter(task.Counter);
        bool isClaimed = Feature.IsTaskClaimed(task.Id);
        bool isLocked = !isClaimed && (m_holdsLock || !Feature.IsStageUnlocked(Feature.FindStageIndex(task.Id)));
        bool isClaimable = !isLocked && Feature.IsTaskClaimable(task);

        m_card.Show(task, count);
        m_card.MakeRoomForButton(isClaimable);
        m_background.Sprite = isClaimed ? m_claimedSprite : isClaimable ? m_claimableSprite : m_openSprite;
        m_face.Alpha = isLocked || isClaimed ? m_paleAlpha : 1;
        m_rewards.SetActive(!isClaimed);
        m_claimButton.SetActive(isClaimable);
        m_checkIcon.SetActive(isClaimed && !m_holdsCheck);
        m_lockedCompletedView.SetActive(isLocked && task.IsValid && count >= task.Target);
        if (isLocked != m_showsLock) m_lock.Show(isLocked);
        m_showsLock = isLocked;
    }

    [Callable]
    public void OnClaimClicked()
    {
        if (!Feature.IsTaskClaimable(Task)) return;
        Listeners.Notify(ClaimStarted, this);
        m_claimFeedback?.Play();
        PastLook.Keep(Owner);
        Feature.ClaimTask(Task.Id);
        m_taskBarParticle.Play();
    }

    /// <summary>Hides the tick for the given time, then pops it in.</summary>
    public async Promise DelayCheckRevealAsync(float seconds)
    {
        m_holdsCheck = true;
        await Promise.Wait(seconds);
        if (this == null) return;
        m_holdsCheck = false;
        Bind(Task);
        m_checkIcon.LocalScale = Vector3.Zero;
        m_checkBurst.PlayHitVfx();
        m_checkTween = m_checkIcon.JTScale(Vector3.One, m_checkPopDuration, JTEase.OutBack);
        await m_checkTween;
    }

    /// <summary>The lock rattles and bursts. Until then the row stays locked.</summary>
    public async Promise PlayUnlockAsync(float startDelay)
    {
        m_holdsLock = true;
        Bind(Task);
        await Promise.Wait(startDelay + m_lock.ScheduleParticle(startDelay));
        if (this != null) await Promise.WhenAll(m_lock.BreakAsync(), OpenAsync());
    }

    async Promise OpenAsync()
    {
        await Promise.Wait(m_lockBreakStateSwapDelay);
        if (this == null) return;
        PastLook.Keep(m_face.Owner);
        (m_holdsLock, m_showsLock) = (false, false);
        Bind(Task);
    }
}
