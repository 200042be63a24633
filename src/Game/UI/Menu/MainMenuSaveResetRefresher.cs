using DorvoBrumo.Backend.Save;

namespace Core.UI;

/// <summary>Redraws the views below it after the server's save has replaced the local one.</summary>
public sealed class MainMenuSaveResetRefresher : Component, IEventHandler<ResetToRemoteSaveEvent>
{
    public override void OnEnable() => Service.EventManager.AddListener(this);

    public override void OnDisable() => Service.EventManager.RemoveListener(this);

    public void OnEventReceived(ref ResetToRemoteSaveEvent evt)
    {
        var view = Owner.GetBelow<MainMenuView>(includeInactive: true);
        if (view != null) view.RefreshProfileIconAndFrame();
        var style = Owner.GetBelow<PlayButtonDifficultyStyle>(includeInactive: true);
        if (style == null) return;
        style.Apply();
        style.SetLevelText();
    }
}
