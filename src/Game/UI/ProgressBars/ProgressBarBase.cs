using System.Numerics;
using Engine.UI;

namespace Core.UI;

/// <summary>A fraction from 0 to 1 with an optional label such as "3/10". Subclasses draw the fraction.</summary>
public abstract class ProgressBarBase : Component
{
    [Authored] Text? m_progressText;
    [Authored] float m_progressDuration = 0.3f;
    [Authored] EaseSelector m_progressEase = JTEase.Linear;

    /// <summary>The label counts along with an animated bar; otherwise only immediate changes update it.</summary>
    [Authored] bool m_updateTextOnProgress;

    [Authored] bool m_listenToProgressCompleted = true;

    TweenHandle m_textHandle;
    long m_maxProgress;

    public float Progress { get; private set; }

    public TweenHandle ProgressHandle { get; private set; }

    public float ProgressDuration => m_progressDuration;

    /// <summary>The number after the slash, shown with the next change.</summary>
    public void SetMaxProgress(long max) => m_maxProgress = max;

    public void SetUpdateTextOnProgress(bool update) => m_updateTextOnProgress = update;

    /// <param name="current">The number before the slash.</param>
    /// <param name="duration">Seconds; 0 or less uses the bar's own duration.</param>
    public void SetProgress(float progress, long current, bool animated, float delay = 0, float duration = -1) =>
        SetProgress(progress, current, duration > 0 ? duration : m_progressDuration, m_progressEase, animated, delay);

    public void SetProgress(float progress, long current, float duration, JTEase ease, bool animated, float delay)
    {
        if (!float.IsFinite(progress))
        {
            Log.Error("Progress value is NaN or Infinity! "
                + $"NaN:{float.IsNaN(progress)}, Infinity:{float.IsInfinity(progress)}", this);
            progress = 0;
        }

        float old = Progress;
        Progress = progress;
        ProgressHandle.Kill();
        OnSetProgress(old, progress, current, duration, ease, animated, delay);
    }

    /// <summary>Shows a count of the maximum without calling <see cref="OnProgressCompleted"/>, and waits for the fill.</summary>
    public async Promise SetProgressNoCallback(long current, bool animated, float delay = 0)
    {
        m_listenToProgressCompleted = false;
        SetProgress(m_maxProgress > 0 ? (float)current / m_maxProgress : 0, current, animated, delay);
        await ProgressHandle;
        m_listenToProgressCompleted = true;
    }

    /// <summary>Draws the fraction, and ends with <see cref="FollowFill"/> or <see cref="FinishAtOnce"/>.</summary>
    protected abstract void OnSetProgress(
        float oldProgress, float newProgress, long current, float duration, JTEase ease, bool animated, float delay);

    /// <param name="cp">Carries the count as raw data.</param>
    protected virtual void OnProgressCompleted(in ContextParams cp)
    {
        if (m_updateTextOnProgress) SetProgressText(cp.GetRawData<long>());
    }

    protected virtual void AnimateText(float oldProgress, long end, float duration, JTEase ease, float delay)
    {
        if (m_progressText == null || !m_updateTextOnProgress) return;
        m_textHandle.Kill();
        var context = new ContextParams(this);
        context.SetRawData((Round((double)oldProgress * m_maxProgress), end));
        m_textHandle = TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, duration, ease, context, static (in c, in _, _, now) =>
            {
                var (from, to) = c.GetRawData<(long, long)>();
                ((ProgressBarBase)c.Context1!).SetProgressText(Round((1.0 - now.X) * from + (double)now.X * to));
            })
            .SetDelay(delay)
            .BindLifetime(this);
    }

    protected void SetProgressText(long current)
    {
        if (m_progressText != null) m_progressText.Value = $"{current}/{m_maxProgress}";
    }

    /// <summary>Shows a word in place of the count.</summary>
    protected void SetProgressText(string text)
    {
        m_textHandle.Kill();
        if (m_progressText != null) m_progressText.Value = text;
    }

    /// <summary>Makes a tween the running fill, with the label counting beside it.</summary>
    protected void FollowFill(TweenHandle fill, float oldProgress, long current, float duration, JTEase ease, float delay)
    {
        ProgressHandle = fill.SetDelay(delay);
        AnimateText(oldProgress, current, duration, ease, delay);
        if (m_listenToProgressCompleted)
            fill.OnCompleted(WithCount(current), static (in c) => ((ProgressBarBase)c.Context1!).OnProgressCompleted(c));
        m_listenToProgressCompleted = true;
    }

    protected void FinishAtOnce(long current)
    {
        m_textHandle.Kill();
        SetProgressText(current);
        if (m_listenToProgressCompleted) OnProgressCompleted(WithCount(current));
    }

    static long Round(double count) => (long)Math.Round(count, MidpointRounding.AwayFromZero);

    ContextParams WithCount(long current)
    {
        var context = new ContextParams(this);
        context.SetRawData(current);
        return context;
    }
}
