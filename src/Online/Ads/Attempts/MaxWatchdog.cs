using Engine.Loop;

namespace DorvoBrumo.Ads;

/// <summary>A watchdog for one show at a time: ends it if the SDK's callbacks don't come.</summary>
/// <param name="isPending">Whether the show is still waiting for its end.</param>
/// <param name="recover">Called with the reason.</param>
public sealed class MaxWatchdog(Func<bool> isPending, Action<string> recover)
{
    const double NeverDisplayedRecoverySeconds = 10;
    const double FocusReturnGraceSeconds = 1.5;

    bool m_lostFocus;

    /// <summary>Version of the show; a guard of an earlier one does nothing.</summary>
    int m_sequence;

    public bool Displayed { get; private set; }

    public void Arm()
    {
        Reset();
        double seconds = NeverDisplayedRecoverySeconds + FocusReturnGraceSeconds;
        GuardAsync(seconds, "never_displayed", () => !Displayed && !m_lostFocus).Forget();
    }

    public void MarkDisplayed() => Displayed = true;

    public void Complete() => m_sequence++;

    public void Reset()
    {
        (Displayed, m_lostFocus) = (false, false);
        m_sequence++;
    }

    public void OnFocusChanged(bool focused)
    {
        if (!isPending()) return;
        if (!focused) m_lostFocus = true;
        else if (m_lostFocus) GuardAsync(FocusReturnGraceSeconds, "hidden_lost_after_focus_return", static () => true).Forget();
    }

    async Promise GuardAsync(double seconds, string reason, Func<bool> isLost)
    {
        int sequence = m_sequence;
        double until = Time.SinceStart + seconds;
        await Promise.WaitUntil(() => sequence != m_sequence || Time.SinceStart >= until);

        // Callbacks that are already queued get their turn first.
        await Promise.WaitFrames(2);
        if (sequence == m_sequence && isPending() && isLost()) recover(reason);
    }
}
