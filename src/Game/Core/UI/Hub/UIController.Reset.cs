using Core.Gameplay;
using Core.LiveOps;
using Core.UI;

namespace Core;

/// <summary>While another save takes the place of this device's, the game is taken down behind the loading screen.</summary>
public sealed partial class UIController
{
    /// <summary>A moment at which the save must not be replaced.</summary>
    public bool IsBusy =>
        Scenes.IsLoaded(Splash.SceneName) || LoadingScreen.IsVisible || m_wellDoneFlowRunning || IsMenuRevealInProgress
        || (LevelController.Instance != null && LevelController.Instance.IsCelebrating)
        || (MainSequenceService.HasInstance && MainSequenceService.Instance.IsExecuting);

    /// <param name="reset">Runs while neither a level nor the menu is shown.</param>
    /// <param name="afterwards">Runs when the player sees the menu again.</param>
    public void ShowLoadingForReset(Action? reset, Action? afterwards)
    {
        if (LoadingScreen.Instance != null)
        {
            LoadingScreen.Instance.Show(Reset, afterwards, useSplashArt: true);
            return;
        }

        Reset();
        afterwards?.Invoke();

        void Reset()
        {
            DisableEverythingForReset();
            try { reset?.Invoke(); }
            finally { ReturnToMainMenu(); }
        }
    }

    void DisableEverythingForReset()
    {
        if (Scenes.IsLoaded(GameplayCameraSwitch.SceneName) && LevelController.Instance != null)
            LevelController.Instance.AbandonForReset();
        if (MainUI.IsActive) ShowMainMenu(false);
        m_wellDoneFlowRunning = false;
        m_wellDoneRunId++;
        WellDoneSequence.Instance.Disarm();
    }
}
