using Core.Texts;
using Core.UI;

namespace Core.LiveOps;

/// <summary>
/// A screen of an event or offer. It ticks its feature and shows each change. When what it shows is gone, because the feature was
/// switched off or locked or its round was cleared, it says so and closes.
/// </summary>
public abstract class LiveOpsPopup<T> : Popup, IFeatureView where T : Service<T>, ILiveOpsFeature
{
    [Authored] CountdownView? m_countdownView;

    string m_roundId = "";
    bool m_wasUnlocked, m_wasInviting;

    public FeatureScreen? Slot { get; set; }

    public bool MayOpen => Feature.IsFeatureEnabled;

    protected static T Feature => Service<T>.Instance;

    protected static UIController Hub => UIController.Instance!;

    protected virtual long ShownRemainingMs => Feature.RemainingMs;

    /// <summary>
    /// Keeps the screen although there is nothing left to show. Call <see cref="OnServiceChanged"/> when that ends.
    /// </summary>
    protected virtual bool StaysWhenSwitchedOff => false;

    /// <summary>It asks the player to join, so it closes when that is too late, though the round's results may still wait.</summary>
    protected virtual bool IsInvitation => false;

    /// <summary>It tells how the last round ended if no screen has yet.</summary>
    protected virtual bool TellsLastResult => IsInvitation;

    /// <inheritdoc cref="ILiveOpsFeature.TakeUntoldResult"/>
    protected int? LastResult { get; private set; }

    /// <summary>The round that was on record at the opening has gone, and no other has taken its place.</summary>
    protected virtual bool IsRoundGone => m_roundId.Length > 0 && Feature.RoundId.Length == 0;

    bool IsInviting => IsInvitation && Feature.HasActiveEvent && ShownRemainingMs > 0;

    bool IsGone => !Feature.IsFeatureEnabled || (m_wasUnlocked && !Feature.IsUnlocked) || IsRoundGone || (m_wasInviting && !IsInviting);

    public override void OnUpdate()
    {
        Feature.Tick();
        if (m_wasInviting && !IsInviting) OnServiceChanged();
        if (!IsClosing) ShowTimeLeft(); // the next round may have begun
    }

    /// <summary>Shows the feature's state: at the opening, and after each change.</summary>
    protected virtual void Refresh() { }

    protected override void OnOpen()
    {
        (m_roundId, m_wasUnlocked, m_wasInviting) = (Feature.RoundId, Feature.IsUnlocked, IsInviting);
        LastResult = TellsLastResult ? Feature.TakeUntoldResult() : null;
        Feature.Changed += OnServiceChanged;
        ShowTimeLeft();
        Refresh();
    }

    protected override void OnClosed() => Feature.Changed -= OnServiceChanged;

    protected void OnServiceChanged()
    {
        if (!IsOpen || IsClosing) return;
        if (!IsGone) Guard(Refresh);
        else if (!StaysWhenSwitchedOff) LeaveAsync().Forget();
    }

    async Promise LeaveAsync()
    {
        int showing = Showing;
        Hub.ShowWarningText(Loc.Get(Feature is ILiveOpsOffer ? "live_ops.offer_has_expired" : "live_ops.event_is_over"));
        if (Slot != null) Slot.Close();
        Close();

        while (IsOpen && Showing == showing) await Promise.YieldBeforeLateUpdate();

        // What was won or bought here has yet to be shown, and time that was bought starts only then.
        MenuFlows.Enqueue<EndRewardSequence<T>>(isForced: true);
    }

    void ShowTimeLeft()
    {
        if (m_countdownView != null) m_countdownView.ShowRemaining(ShownRemainingMs);
    }
}
