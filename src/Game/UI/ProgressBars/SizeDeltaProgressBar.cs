using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>A bar that shows its fraction by the size of a rectangle.</summary>
public class SizeDeltaProgressBar : ProgressBarBase
{
    [Authored] Rect m_fillRectTransform = null!;
    [Authored] Vector2 m_minSizeDelta;
    [Authored] Vector2 m_maxSizeDelta = new(100);

    /// <summary>The size of a full bar, which may differ from the one that a nearly full bar approaches.</summary>
    [Authored] Vector2 m_completedSizeDelta = new(100);

    [Authored] bool m_hideOnZeroProgress = true;

    protected override void OnSetProgress(
        float oldProgress, float newProgress, long current, float duration, JTEase ease, bool animated, float delay)
    {
        m_fillRectTransform.Owner.SetActive(true);
        var size = newProgress >= 1
            ? m_completedSizeDelta
            : Vector2.Lerp(m_minSizeDelta, m_maxSizeDelta, MathF.Max(newProgress, 0));
        if (animated)
        {
            FollowFill(m_fillRectTransform.JTSizeDelta(size, duration, ease), oldProgress, current, duration, ease, delay);
            return;
        }

        m_fillRectTransform.SizeDelta = size;
        FinishAtOnce(current);
    }

    protected override void OnProgressCompleted(in ContextParams cp)
    {
        base.OnProgressCompleted(cp);
        if (m_hideOnZeroProgress) m_fillRectTransform.Owner.SetActive(Progress > 0);
    }
}
