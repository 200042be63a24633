using Core.Boosters;
using Core.Gameplay;
using Core.LiveOps;
using Core.UI;

namespace Core;

/// <summary>Takes the game down behind the loading screen while another save replaces this device's.</summary>
public sealed partial class UIController
{
    /// <summary>True while the save must not be replaced.</summary>
    public bool IsBusy =>
        Scenes.IsLoaded(Splash.SceneName) || LoadingScreen.IsVisible || m_wellDoneFlowRunning || IsMenuRevealInProgress
        || (LevelController.Instance != null && LevelController.Instance.IsCelebrating)
        || MainSequenceService.Instance.IsExecuting;

    /// <summary>The player sees the menu and nothing else, and nothing is about to open.</summary>
    public static bool IsMenuQuiet => Instance != null && !Instance.IsBusy
        && MainSequenceService.Instance.CheckSequenceExecutionConditions(
            SequenceExecutionCondition.QuietMenu) == SequenceExecutionCondition.Allowed;

    /// <summary>
    /// Another account's game may come. In the first levels nobody sees the menu, only the next one's card between two of them.
    /// </summary>
    static bool MayChangePlayer =>
        IsMenuQuiet || (Instance != null && !Instance.IsBusy && Instance.PlayPopup.IsShown && Instance.IsNothingElseShown);

    bool IsNothingElseShown =>
        m_blockingScreens.TrueForAll(screen => screen == null || !screen.ActiveSelf || screen == PlayPopup.Existing);

    public void CloseForReset()
    {
        PastPicture.Keep();
        EndWellDoneFlow();
        CloseAllPopups();
    }

    /// <param name="reset">Runs while neither a level nor the menu is shown.</param>
    /// <param name="afterwards">Runs when the player sees the menu again.</param>
    public void ShowLoadingForReset(Action? reset, Action? afterwards)
    {
        // Whatever still shows the old save has until the loading screen covers it to settle.
        foreach (var screen in m_blockingScreens.ToArray())
        {
            if (screen != TermsPrivacyUI.Existing) Deactivate(screen);
        }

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

            // The level went on until it was covered, and may have offered more balls.
            CloseAllPopups();
            try { reset?.Invoke(); }
            finally { ReturnToMainMenu(); }
        }
    }

    public void DisableEverythingForReset()
    {
        if (Scenes.IsLoaded(GameplayCameraSwitch.SceneName) && LevelController.Instance != null)
            LevelController.Instance.AbandonForReset();
        BoosterManager.ForgetPlayer();
        LevelController.lastLevelState = LastPlayedLevelState.Unknown;
        if (MainUI.IsActive) ShowMainMenu(false);
        EndWellDoneFlow();
    }

    void EndWellDoneFlow()
    {
        m_wellDoneFlowRunning = false;
        m_wellDoneRunId++;
        WellDoneSequence.Instance.Disarm();
    }
}
