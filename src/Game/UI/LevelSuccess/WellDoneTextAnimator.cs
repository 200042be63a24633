using Foundation.TextAnimations;

namespace Core.UI;

/// <summary>Chains the motions of a result's title: it scales in, pulses once strongly, and then keeps pulsing gently.</summary>
public sealed class WellDoneTextAnimator : Component
{
    [Authored] LocalScaleAnimation? m_wellDoneTextScaleAnimation;
    [Authored] TextAnimation? m_wellDoneTextStaticAnimation;
    [Authored] TextAnimation? m_wellDoneTextBigBreathAnimation;
    [Authored] TextAnimation? m_wellDoneTextSmallBreathLoopAnimation;

    // All three count from the moment the title is shown.
    [Authored] float m_delayBeforeTextScaleAnimation = 0.1f;
    [Authored] float m_delayBeforeBigBreathAnimation = 0.2f;
    [Authored] float m_delayBeforeSmallBreathLoopAnimation = 1.5f;

    int m_runId;

    public override void OnEnable() => Play();

    public override void OnDisable() => m_runId++;

    [Callable]
    public void Play()
    {
        m_runId++;
        if (m_wellDoneTextScaleAnimation != null) m_wellDoneTextScaleAnimation.SetState(isIn: false, notify: false);
        Switch(m_wellDoneTextSmallBreathLoopAnimation, m_wellDoneTextStaticAnimation);
        After(m_delayBeforeTextScaleAnimation, ScaleIn).Forget();
        After(m_delayBeforeBigBreathAnimation,
            () => Switch(m_wellDoneTextStaticAnimation, m_wellDoneTextBigBreathAnimation)).Forget();
        After(m_delayBeforeSmallBreathLoopAnimation,
            () => Switch(m_wellDoneTextBigBreathAnimation, m_wellDoneTextSmallBreathLoopAnimation)).Forget();
    }

    static void Switch(TextAnimation? from, TextAnimation? to)
    {
        if (from != null) from.Stop();
        if (to != null) to.Play();
    }

    void ScaleIn()
    {
        if (m_wellDoneTextScaleAnimation != null) m_wellDoneTextScaleAnimation.AnimateIn();
    }

    async Promise After(float seconds, Action step)
    {
        int run = m_runId;
        if (seconds > 0) await Promise.Wait(seconds);
        if (this != null && run == m_runId) step();
    }
}
