namespace Core;

/// <summary>From the end of a win's cheer to the next level or the menu.</summary>
public sealed partial class UIController
{
    public bool IsMenuRevealInProgress { get; private set; }

    /// <summary>Takes the won level away and shows the success popup.</summary>
    public void ShowWellDone(bool interstitialOnContinue)
    {
        QuitPopup.Hide();
        LeaveLevel();
        HideGameplayWorld();
        UI.CanvasModeHandler.ForceApplyAll();
        LevelSuccessUI.Show();
    }

    public void OnSuccessContinueClicked()
    {
        LevelSuccessUI.Hide();
        Scenes.Unload(Gameplay.GameplayCameraSwitch.SceneName);
        StartLevel(isFromLevel: false, showLoadingScreen: true);
    }
}
