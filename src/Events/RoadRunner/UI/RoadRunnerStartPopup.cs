namespace Core.LiveOps.RoadRunner;

/// <summary>A short invitation to a new run, with its countdown. Either button counts as having seen the start.</summary>
public sealed class RoadRunnerStartPopup : LiveOpsPopup<RoadRunnerEventController>
{
    Action? m_onDismissed;

    protected override bool IsInvitation => true;

    /// <param name="onDismissed">Called once, however the popup goes.</param>
    public void Show(Action? onDismissed = null)
    {
        Open();
        m_onDismissed = onDismissed;
    }

    [Callable]
    public void OnAnswered()
    {
        Feature.AcknowledgeStart();
        Close();
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        var onDismissed = m_onDismissed;
        m_onDismissed = null;
        onDismissed?.Invoke();
    }
}
