using Core.UI;

namespace Core.LiveOps;

/// <summary>
/// A screen of an event or offer. It ticks its feature, follows its changes, and closes when the feature is disabled.
/// </summary>
public abstract class LiveOpsPopup<T> : Popup where T : Service<T>, ILiveOpsFeature
{
    [Authored] CountdownView? m_countdownView;

    protected static T Feature => Service<T>.Instance;

    protected static UIController Hub => UIController.Instance!;

    protected virtual long ShownRemainingMs => Feature.RemainingMs;

    /// <summary>
    /// Keeps the screen although its feature is switched off. Call <see cref="OnServiceChanged"/> when that ends.
    /// </summary>
    protected virtual bool StaysWhenSwitchedOff => false;

    public override void OnUpdate()
    {
        Feature.Tick();
        ShowTimeLeft();
    }

    /// <summary>Shows the feature's state: at the opening, and after each change.</summary>
    protected virtual void Refresh() { }

    protected override void OnOpen()
    {
        Feature.Changed += OnServiceChanged;
        ShowTimeLeft();
        Refresh();
    }

    protected override void OnClosed() => Feature.Changed -= OnServiceChanged;

    protected void OnServiceChanged()
    {
        if (!Feature.IsFeatureEnabled && !StaysWhenSwitchedOff) Hide();
        else if (IsOpen && !IsClosing) Guard(Refresh);
    }

    void ShowTimeLeft()
    {
        if (m_countdownView != null) m_countdownView.ShowRemaining(ShownRemainingMs);
    }
}
