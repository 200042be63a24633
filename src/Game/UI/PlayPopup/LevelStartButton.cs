using Core.LiveOps;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// The menu's button that opens the <see cref="PlayPopup"/>. A player who taps it while coins still fly sees first what else the
/// return to the menu brings: the next level would drop it.
/// </summary>
public sealed class LevelStartButton : Component
{
    /// <summary>Defaults to the button on the same object.</summary>
    [Authored] Button? m_button;

    bool m_isWaiting;

    public override void OnCreate()
    {
        if (m_button == null) m_button = Get<Button>();
        if (m_button != null) m_button.Clicked.Add(OpenPlayPopup);
    }

    void OpenPlayPopup()
    {
        if (m_isWaiting || UIController.Instance == null) return;
        LevelWinCollectSequence.Hurry();
        if (MainSequenceService.Instance.HasDueFlow) OpenAfterFlowsAsync().Forget();
        else UIController.Instance.ShowPlayPopup(true);
    }

    async Promise OpenAfterFlowsAsync()
    {
        m_isWaiting = true;
        try { await MenuFlows.WaitAsync(); }
        finally { m_isWaiting = false; }

        // What was shown may have led the player elsewhere.
        var hub = UIController.Instance;
        if (hub != null && hub.MainUI.IsActive && !hub.IsAnyBlockingUIShown) hub.ShowPlayPopup(true);
    }
}
