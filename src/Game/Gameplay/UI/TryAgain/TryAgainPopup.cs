using Core.Boosters;
using Core.Lives;
using Core.Texts;
using Core.UI;
using Engine.Languages;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.Gameplay.UI;

/// <summary>The level is lost: play it again, or go back to the menu.</summary>
public sealed class TryAgainPopup : Popup
{
    [Authored] List<Text> m_headerText = [];
    [Authored] Button m_actionButton = null!;
    [Authored] Button m_closeButton = null!;

    /// <summary>The level is being loaded again; leaving now would unload it under the loader.</summary>
    bool m_isReloading;

    static UIController Hub => UIController.Instance!;

    public override void OnCreate()
    {
        m_actionButton.Clicked.Add(OnActionButtonClicked);
        m_closeButton.Clicked.Add(LeaveForMenu);
    }

    public void LeaveForMenu()
    {
        if (m_isReloading) return;
        BoosterManager.ClearPreLevelArmed();
        Hub.GameplayUI.SetActive(false);
        Hub.GameplaySettingsUI.Close();
        if (LevelController.Instance != null) LevelController.Instance.StopLevel();
        Hub.UnloadGameplayThenShowMainMenu(CloseAtOnce);
    }

    protected override void OnOpen()
    {
        m_isReloading = false;
        Localization.SelectedLocaleChanged += RefreshHeader;
        RefreshHeader();
    }

    protected override void OnClosed() => Localization.SelectedLocaleChanged -= RefreshHeader;

    async Promise ReloadAsync()
    {
        bool isRevealed = false;
        try
        {
            await LevelController.Instance!.LoadLevelAsync(LevelController.Instance.Level, Reveal);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("Try-again level reload failed", exception));
        }

        Reveal();

        void Reveal()
        {
            if (isRevealed || UIController.Instance == null) return;
            isRevealed = true;
            if (this != null) Close();

            // The load was cancelled, as by a restored save, and the menu is shown instead.
            if (LevelController.Instance == null || LevelController.Instance.CurrentLevel == null) return;
            Hub.ShowMainMenu(false);
            Hub.GameplayUI.SetActive(true);
            if (CannonVariants.Instance != null && CannonVariants.Instance.Owner.TryGet(out CannonHop? hop)) hop.Hop();
        }
    }

    void RefreshHeader(Locale? locale = null)
    {
        if (LevelController.Instance == null) return;
        foreach (var label in m_headerText) label.Value = Loc.LevelHeader(LevelController.Instance.Level);
    }

    void OnActionButtonClicked()
    {
        if (m_isReloading) return;
        if (!LifeService.Instance.CanPlay)
        {
            Hub.ShowAddLives(true);
            return;
        }

        m_isReloading = true;
        BoosterManager.LatchPreLevelStart();
        ReloadAsync().Forget();
    }
}
