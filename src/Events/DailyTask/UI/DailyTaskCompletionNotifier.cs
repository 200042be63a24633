using System.Numerics;
using Core.UI;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// The banner that slides in over menu or level for each finished task: its bar fills, and gives way to a tick. Screens have their
/// buttons where it hangs, so it makes way for any that opens, and those to come wait until it is closed.
/// </summary>
public sealed class DailyTaskCompletionNotifier : Component
{
    readonly Queue<DailyTaskCompletion> m_queue = [];
    readonly List<TweenHandle> m_tweens = [];

    [Authored] CanvasGroup m_canvasGroup = null!;
    [Authored] Rect m_body = null!;
    [Authored] DailyTaskCard m_card = null!;
    [Authored] CanvasGroup m_check = null!;
    [Authored] RewardHitFeedback m_completionBurst = null!;
    [Authored] Feedback? m_completionFeedback;

    /// <summary>The banner's y positions when hidden and when shown.</summary>
    [Authored] float m_outY = 200, m_inY = -130;

    [Authored] float m_slideDuration = 0.35f, m_progressFillDelay = 0.15f, m_progressFillDuration = 0.5f;
    [Authored] float m_fadeInDuration = 0.2f, m_fadeOutDuration = 0.25f, m_holdDuration = 1.5f;
    [Authored] float m_progressOutDuration = 0.18f, m_checkInDelay = 0.06f, m_checkInDuration = 0.3f;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad, m_progressOutEase = JTEase.InBack, m_checkInEase = JTEase.OutBack;

    bool m_draining, m_isShowing;

    /// <summary>Version of the current showing; a running animation stops when it has changed.</summary>
    int m_showToken;

    static bool IsScreenOpen => UIController.Instance != null && UIController.Instance.IsAnyBlockingUIShown;

    public override void OnEnable() => m_canvasGroup.Alpha = 0;

    public override void OnLateUpdate()
    {
        if (m_isShowing && IsScreenOpen) MakeWay();
    }

    public override void OnDisable()
    {
        EndShowing();
        m_draining = false;
        m_queue.Clear();
    }

    public void Enqueue(IReadOnlyList<DailyTaskCompletion> completions)
    {
        foreach (var completion in completions.Where(static completion => completion.IsValid)) m_queue.Enqueue(completion);
        if (!m_draining && Owner.IsActive) DrainAsync(m_showToken).Forget();
    }

    /// <summary>The banner that is on the screen ends as usual.</summary>
    public void ClearQueued() => m_queue.Clear();

    async Promise DrainAsync(int token)
    {
        m_draining = true;
        try
        {
            while (IsCurrent(token))
            {
                if (IsScreenOpen) await Promise.YieldBeforeLateUpdate();
                else if (m_queue.TryDequeue(out var completion)) await ShowAsync(completion, token);
                else break;
            }
        }
        finally
        {
            if (IsCurrent(token)) Owner.SetActive(false);
        }
    }

    void MakeWay()
    {
        EndShowing();
        m_tweens.Add(m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase));
        DrainAsync(m_showToken).Forget();
    }

    void EndShowing()
    {
        (m_showToken, m_isShowing) = (m_showToken + 1, false);
        foreach (var tween in m_tweens) tween.Kill();
        m_tweens.Clear();
    }

    /// <summary>Between two banners it stays faded in.</summary>
    async Promise ShowAsync(DailyTaskCompletion completion, int token)
    {
        m_isShowing = true;
        var bar = m_card.ProgressBar;
        var barGroup = bar.Owner.GetOrAdd<CanvasGroup>();
        m_card.Show(completion.Task, completion.PreviousProgress);
        (bar.Owner.LocalScale, barGroup.Alpha, m_check.Owner.LocalScale, m_check.Alpha) = (Vector3.One, 1, Vector3.Zero, 0);
        m_body.AnchoredPosition = new Vector2(0, m_outY);
        m_tweens.Add(m_canvasGroup.JTAlpha(1, m_fadeInDuration, m_fadeEase));
        await SlideAsync(m_inY, JTEase.OutBack);
        if (!IsCurrent(token)) return;

        bar.SetProgress(1, completion.Task.Target, animated: true, m_progressFillDelay, m_progressFillDuration);
        await Promise.Wait(m_progressFillDelay + m_progressFillDuration);
        if (!IsCurrent(token)) return;
        m_tweens.Add(barGroup.JTAlpha(0, m_progressOutDuration, JTEase.OutQuad));
        m_tweens.Add(bar.Owner.JTScale(Vector3.Zero, m_progressOutDuration, m_progressOutEase));
        await Promise.Wait(m_checkInDelay);
        if (!IsCurrent(token)) return;

        ShowCheck();
        await Promise.Wait(m_checkInDuration + m_holdDuration);
        if (!IsCurrent(token)) return;
        if (m_queue.Count == 0) m_tweens.Add(m_canvasGroup.JTAlpha(0, m_fadeOutDuration, m_fadeEase));
        await SlideAsync(m_outY, JTEase.InBack);
        if (IsCurrent(token)) m_isShowing = false;
    }

    Promise SlideAsync(float height, JTEase ease)
    {
        m_tweens.Add(m_body.JTAnchoredPosY(height, m_slideDuration, ease));
        return m_tweens[^1].ToPromise();
    }

    void ShowCheck()
    {
        m_completionBurst.PlayHitVfx();
        m_completionFeedback?.Play();
        m_tweens.Add(m_check.JTAlpha(1, m_checkInDuration / 2, JTEase.OutQuad));
        m_tweens.Add(m_check.Owner.JTScale(Vector3.One, m_checkInDuration, m_checkInEase));
    }

    bool IsCurrent(int token) => this != null && token == m_showToken;
}
