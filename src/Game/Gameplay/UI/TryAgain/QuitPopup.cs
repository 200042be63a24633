using Core.LiveOps;
using Core.UI;
using Engine.Loop;
using Engine.UI.Widgets;

namespace Core.Gameplay.UI;

/// <summary>
/// Confirms leaving a running level, which costs a life. Events that it would cost as well show their warning first.
/// </summary>
public sealed class QuitPopup : Popup
{
    [Authored] Button m_actionButton = null!;
    [Authored] Button m_closeButton = null!;

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_closeButton.Clicked.Add(Stay);
    }

    /// <summary>Straight back into the level, whereas the close button only goes back to the settings.</summary>
    [Callable]
    public void PlayOn()
    {
        UIController.Instance!.GameplaySettingsUI.Close();
        Stay();
    }

    void Stay()
    {
        EventWarningService.Instance.ResetChain();
        Close();
    }

    void OnActionButtonClicked()
    {
        var warnings = EventWarningService.Instance;
        if (LevelController.SessionId == null || !warnings.TryShowNextShowableGroup(EventWarningSurface.Quit)) Leave();
        else if (!warnings.IsShowingSurface(Owner)) Close();
    }

    void Leave()
    {
        // First, so that neither the loss nor an advert is shown on the way out.
        if (UIController.Instance!.IsClosing) App.Quit();
        if (LevelController.Instance is var level && level != null) level.NotifyLevelQuit();
        UIController.Instance.GameplaySettingsUI.Close();
        Close();
    }
}
