using System.Collections;
using Core.Events;
using Core.Gameplay;
using Core.UI;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Events;
using Foundation.Audio;
using Foundation.Haptics;

namespace Core;

/// <summary>
/// The hub of all screens of the menu and of the level's interface. An area joins it with a partial file of its own that
/// declares its <see cref="ScreenSlot"/>s and their show operations.
/// </summary>
public sealed partial class UIController : Component
{
    public const string SceneName = "MainMenu";

    const string MenuMusic = "main";
    const float WarmUpInterval = 0.1f;

    static UIController? s_instance;

    bool m_blockingUIWasShownInMeta;

    /// <summary>Null before the main scene is loaded.</summary>
    public static UIController? Instance => s_instance != null ? s_instance : null;

    /// <summary>The menu's pages, icons and counters.</summary>
    [Authored] public SceneObject MainUI { get; private set; } = null!;

    [Authored] public SceneObject NavigationBar { get; private set; } = null!;

    [Authored] public SceneObject LevelNumberUI { get; private set; } = null!;

    /// <summary>The level's HUD.</summary>
    [Authored] public SceneObject GameplayUI { get; private set; } = null!;

    /// <summary>Hides a change of the whole picture, such as from a level to the menu.</summary>
    [Authored] public PastPicture PastPicture { get; private set; } = null!;

    public override void OnCreate()
    {
        s_instance = this;
        App.MayClose = MayClose;
        Canvases.DrawWhenRead(Owner);
        PlayerSaveService.ConfigureResetUi(() => IsBusy, CloseForReset, ShowLoadingForReset, static () => MayChangePlayer);
    }

    /// <summary>A new player goes straight into the first level.</summary>
    public override void OnStart()
    {
        if (PlayerLevel.Value == 1) StartLevel(isFromLevel: false, showLoadingScreen: false);
        else PlayMenuMusic();
        StartRoutine(WarmUp());
    }

    public override void OnUpdate()
    {
        bool isCovered = MainUI.IsActive && IsAnyBlockingUIShown;
        if (isCovered && !m_blockingUIWasShownInMeta && HapticPlayer.IsEarlierTimelineStillPlaying) HapticPlayer.StopAll();
        m_blockingUIWasShownInMeta = isCovered;
        WarnOfFailingSaves();
    }

    public override void OnPause(bool isPaused)
    {
        if (isPaused) PlayerSaveService.Instance.OnApplicationPaused();
    }

    public override void OnDestroy()
    {
        App.MayClose = null;
        Scenes.Loaded -= ShowHudOverLoadedLevel;
    }

    public void ShowMainMenu(bool show)
    {
        bool wasShown = MainUI.IsActive;
        MainUI.SetActive(show);
        NavigationBar.SetActive(show);
        LevelNumberUI.SetActive(show);
        RewardCoinCollector.LeaveOutAtOnce();
        if (show)
        {
            PlayMenuMusic();
            AppPerformanceMonitor.StartMonitoring("main_menu");
        }
        else if (wasShown)
        {
            Service.EventManager.SendEvent(new MainSceneDisabledEvent());
        }
    }

    /// <summary>Switches the level's world off and the menu's on. The scene stays loaded.</summary>
    /// <returns>False if no level was open.</returns>
    public bool HideGameplayWorld()
    {
        if (Scenes.Find(GameplayCameraSwitch.SceneName) is not { } scene) return false;
        foreach (var root in scene.Roots.ToArray()) Deactivate(root);
        GameplayCameraSwitch.RestoreMenuCameras();
        DisableOnGameplay.RestoreAll();
        return true;
    }

    /// <summary>Keeps a tap in progress from reaching the screen that is about to open.</summary>
    public void HoldPointerInputThisFrame()
    {
        if (EventSystem.Current != null) EventSystem.Current.HoldInput();
    }

    static void PlayMenuMusic() => MusicService.Instance.PlayAsync(MenuMusic).Forget();

    /// <summary>Prepares the screens that every level needs behind the splash, one at a time, rather than during play.</summary>
    IEnumerator WarmUp()
    {
        if (!GameplayUI.ActiveSelf)
        {
            GameplayUI.SetActive(true);
            GameplayUI.SetActive(false);
        }

        foreach (var screen in new[] { GameplaySettingsUI, LevelSuccessLogoUI, LevelSuccessUI, PlayPopup })
        {
            yield return Wait.Seconds(WarmUpInterval);
            screen.Prepare();
        }
    }
}
