using System.Numerics;
using Core.UI;

namespace Core.LiveOps;

/// <summary>A bar that shows its fraction as a part of a ring.</summary>
public class CircularProgressBar : ProgressBarBase
{
    [Authored] CircularProgress? m_circularProgress;

    protected override void OnSetProgress(
        float oldProgress, float newProgress, long current, float duration, JTEase ease, bool animated, float delay)
    {
        if (m_circularProgress == null) return;
        if (animated)
        {
            var fill = TweenUtility.AnimateValue(new Vector4(oldProgress), new Vector4(newProgress), duration, ease,
                new ContextParams(m_circularProgress),
                static (in c, in _, _, now) => ((CircularProgress)c.Context1!).Progress = now.X);
            FollowFill(fill.BindLifetime(m_circularProgress), oldProgress, current, duration, ease, delay);
            return;
        }

        m_circularProgress.Progress = newProgress;
        FinishAtOnce(current);
    }
}
