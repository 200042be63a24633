using System.Numerics;
using Core.UI;
using Engine.UI;
using Foundation.Feedbacks;

namespace Core.LiveOps.DailyTask;

/// <summary>
/// The banner that slides in over menu or level for each finished task: its bar fills, and gives way to a tick.
/// </summary>
public sealed class DailyTaskCompletionNotifier : Component
{
    readonly Queue<DailyTaskCompletion> m_queue = [];

    [Authored] Rect m_body = null!;
    [Authored] DailyTaskCard m_card = null!;
    [Authored] SceneObject m_check = null!;
    [Authored] RewardHitFeedback m_completionBurst = null!;
    [Authored] Feedback? m_completionFeedback;

    /// <summary>The body's heights when it is away and when it is shown.</summary>
    [Authored] float m_outY = 200, m_inY = -130;

    [Authored] float m_slideDuration = 0.35f, m_progressFillDelay = 0.15f, m_progressFillDuration = 0.5f;
    [Authored] float m_progressOutDuration = 0.18f, m_checkInDuration = 0.3f, m_holdDuration = 1.5f;

    TweenHandle m_step;
    bool m_draining;

    /// <summary>A run ends as soon as this is another than it began with.</summary>
    int m_showToken;

    public override void OnDisable()
    {
        (m_showToken, m_draining) = (m_showToken + 1, false);
        m_queue.Clear();
        m_step.Kill();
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
            while (IsCurrent(token) && m_queue.TryDequeue(out var completion)) await ShowAsync(completion, token);
        }
        finally
        {
            if (IsCurrent(token)) Owner.SetActive(false);
        }
    }

    async Promise ShowAsync(DailyTaskCompletion completion, int token)
    {
        var bar = m_card.ProgressBar;
        m_card.Show(completion.Task, completion.PreviousProgress);
        (bar.Owner.LocalScale, m_check.LocalScale, m_body.AnchoredPosition) = (Vector3.One, Vector3.Zero, new Vector2(0, m_outY));
        await (m_step = m_body.JTAnchoredPosY(m_inY, m_slideDuration, JTEase.OutBack));
        if (!IsCurrent(token)) return;

        bar.SetProgress(1, completion.Task.Target, animated: true, m_progressFillDelay, m_progressFillDuration);
        await Promise.Wait(m_progressFillDelay + m_progressFillDuration);
        if (!IsCurrent(token)) return;
        await (m_step = bar.Owner.JTScale(Vector3.Zero, m_progressOutDuration, JTEase.InBack));
        if (!IsCurrent(token)) return;

        m_completionBurst.PlayHitVfx();
        m_completionFeedback?.Play();
        m_step = m_check.JTScale(Vector3.One, m_checkInDuration, JTEase.OutBack);
        await Promise.Wait(m_checkInDuration + m_holdDuration);
        if (IsCurrent(token)) await (m_step = m_body.JTAnchoredPosY(m_outY, m_slideDuration, JTEase.InBack));
    }

    bool IsCurrent(int token) => this != null && token == m_showToken;
}
