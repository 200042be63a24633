using Engine.UI;

namespace Core.LiveOps;

/// <summary>Base of what fades a ring in at a menu button and lets it climb. Only the latest run may change the ring.</summary>
public abstract class ProgressRingAnimator : Component
{
    protected const int NoRun = 0;

    [Authored] CanvasGroup m_contentGroup = null!;
    [Authored] float m_fadeInDuration = 0.2f, m_fadeOutDuration = 0.25f, m_holdAfterAnimateDuration = 0.6f;
    [Authored] JTEase m_fadeEase = JTEase.OutQuad;

    TweenHandle m_fadeTween;
    int m_playToken;

    public bool IsPlaying { get; private set; }

    /// <summary>Otherwise the ring is shown for a climb only.</summary>
    public abstract bool IsAlwaysVisible { get; }

    public override void OnDisable()
    {
        (IsPlaying, m_playToken) = (false, m_playToken + 1);
        m_fadeTween.Kill();
    }

    /// <summary>Stops the run before this one, and shows the ring.</summary>
    /// <param name="inSeconds">A ring that fades in is fully there after this time.</param>
    protected int BeginRun(float inSeconds)
    {
        IsPlaying = true;
        ShowImmediate(alpha: IsAlwaysVisible ? 1 : 0);
        float fade = inSeconds > 0 ? MathF.Min(m_fadeInDuration, inSeconds) : m_fadeInDuration;
        if (!IsAlwaysVisible) FadeTo(1, fade, delay: MathF.Max(0, inSeconds - fade));
        return ++m_playToken;
    }

    /// <summary>A climb doesn't start before the ring has faded in.</summary>
    protected float DelayOfClimb(float inSeconds) => IsAlwaysVisible ? inSeconds : MathF.Max(inSeconds, m_fadeInDuration);

    protected bool IsRunCurrent(int run) => run != NoRun && this != null && IsActiveAndEnabled && run == m_playToken;

    /// <summary>After a climb: a ring that isn't always visible stays for a moment, and fades out.</summary>
    /// <returns>Whether the run was still the current one.</returns>
    protected async Promise<bool> EndRunAsync(int run)
    {
        if (!IsRunCurrent(run)) return false;
        if (!IsAlwaysVisible)
        {
            if (!await PauseAsync(m_holdAfterAnimateDuration, run)) return false;
            await FadeTo(0, m_fadeOutDuration, delay: 0);
            if (!IsRunCurrent(run)) return false;
            HideImmediate();
        }

        IsPlaying = false;
        return true;
    }

    /// <returns>Whether the run is still the current one.</returns>
    protected async Promise<bool> PauseAsync(float seconds, int run)
    {
        if (seconds > 0) await Promise.Wait(seconds);
        return IsRunCurrent(run);
    }

    protected void ShowImmediate(float alpha = 1)
    {
        m_fadeTween.Kill();
        m_contentGroup.Owner.SetActive(true);
        m_contentGroup.Alpha = alpha;
    }

    protected void HideImmediate()
    {
        m_contentGroup.Alpha = 0;
        m_contentGroup.Owner.SetActive(false);
    }

    TweenHandle FadeTo(float alpha, float duration, float delay)
    {
        m_fadeTween.Kill();
        return m_fadeTween = m_contentGroup.JTAlpha(alpha, duration, m_fadeEase).SetDelay(delay);
    }
}
