using Core.Analytics.Offers;
using Core.Boosters;
using Core.Events;
using Core.Gameplay;
using Core.UI;

namespace Core;

/// <summary>Into a level, and back to the menu.</summary>
public sealed partial class UIController
{
    public ScreenSlot PlayPopup { get; } = new("features/play-popup/PlayPopup");

    public void ShowPlayPopup(bool show, bool isFromLevel = false)
    {
        if (PlayPopup.Show(show)) PlayPopup.Get<PlayPopup>()!.IsFromLevel = isFromLevel;
    }

    /// <summary>Starts the player's current level.</summary>
    /// <param name="isFromLevel">The gameplay scene is used again if it is still loaded.</param>
    public void StartLevel(bool isFromLevel, bool showLoadingScreen)
    {
        BoosterManager.LatchPreLevelStart();
        bool isOpen = isFromLevel && Scenes.IsLoaded(GameplayCameraSwitch.SceneName);
        Action load = isOpen ? LoadLevelInOpenScene : LoadGameplaySceneFromMenu;

        // Closed only behind the cover, since the first levels have no menu to show in its place.
        load = LevelSuccessUI.CloseAtOnce + load;
        if (!showLoadingScreen || LoadingScreen.Instance == null)
        {
            load();
            return;
        }

        BallController.InputBlocked = true;
        LoadingScreen.Instance.Show(load, static () => BallController.InputBlocked = false);
    }

    /// <summary>Leaves the level, if there is one.</summary>
    public void ReturnToMainMenu(Action? onMenuShown = null)
    {
        LeaveLevel();
        UnloadGameplayThenShowMainMenu(onMenuShown);
    }

    public void UnloadGameplayThenShowMainMenu(Action? onMenuShown = null)
    {
        bool wasShown = MainUI.IsActive;
        if (!wasShown) PastPicture.Keep();
        bool wasLoaded = HideGameplayWorld();
        GameplayUI.SetActive(false);
        ShowMainMenu(true);
        onMenuShown?.Invoke();
        if (!wasShown) AnnounceReturn();
        CanvasModeHandler.ForceApplyAll();
        if (wasLoaded) Scenes.Unload(GameplayCameraSwitch.SceneName);
    }

    void LoadLevelInOpenScene()
    {
        PlayPopup.CloseAtOnce();
        GameplaySettingsUI.CloseAtOnce();
        var level = LevelController.Instance;
        if (level != null) level.LoadLevelAsync(level.Level).Forget();
    }

    static void AnnounceReturn()
    {
        OfferMenuVisits.OnMenuEnabled();
        Service.EventManager.SendEvent(new ReturnFromLevelEvent());
    }

    void LoadGameplaySceneFromMenu()
    {
        LevelController.QueueMenuEntryLoad();
        Scenes.Loaded -= ShowHudOverLoadedLevel;
        Scenes.Loaded += ShowHudOverLoadedLevel;
        Scenes.Load(GameplayCameraSwitch.SceneName);
    }

    void ShowHudOverLoadedLevel(Scene scene, SceneLoadMode mode)
    {
        if (scene.Name != GameplayCameraSwitch.SceneName) return;
        Scenes.Loaded -= ShowHudOverLoadedLevel;
        PlayPopup.CloseAtOnce();
        // A tab tapped while the level was loading has opened a page, which would stay over the level with no way to close it.
        ShowShopUI(false);
        LeaderboardUI.Close();
        ShowMainMenu(false);
        GameplayUI.SetActive(true);
        CanvasModeHandler.ForceApplyAll();
    }

    void LeaveLevel()
    {
        // A level that can't be built is left while its scene still loads.
        Scenes.Loaded -= ShowHudOverLoadedLevel;

        // Only a shot closes the hint, which would otherwise hold back all flows of the menu.
        if (TutorialController.Instance != null) TutorialController.Instance.CloseActiveTutorial();
        PlayPopup.Close();
        GameplayUI.SetActive(false);
        GameplaySettingsUI.Close();
        if (LevelController.Instance != null) LevelController.Instance.StopLevel();
    }
}
