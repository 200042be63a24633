/*
 * Turns simple show and hide requests on the UIController into calls on its screens, so callers
 * needn't know which slot serves which screen. A flag usually goes straight to Show; the progress
 * screens have separate methods for opening and closing instead. Only the booster popup is given
 * content before it is shown.
 */
using Core.Boosters;
using Core.LiveOps;
using Core.UI;

namespace Core;

/// <summary>A method for each screen whose opening only shows it. The game calls the <see cref="ScreenSlot"/>.</summary>
public static class ScreenShortcuts
{
    extension(UIController hub)
    {
        // Switches the object's active state directly, without the Show call that the screens
        // further down go through.
        public void ShowGameplayUI(bool show) => hub.GameplayUI.SetActive(show);

        public void ShowLevelNumberUI(bool show) => hub.LevelNumberUI.SetActive(show);

        public void ShowSettingsUI(bool show) => hub.SettingsUI.Show(show);

        public void ShowGameplaySettingsUI(bool show) => hub.GameplaySettingsUI.Show(show);

        public void ShowTermsPrivacyUI(bool show) => hub.TermsPrivacyUI.Show(show);

        public void ShowProfileUI(bool show)
        {
            Log.Message($"ShowProfileUI: {show}");
            hub.ProfileUI.Show(show);
        }

        public void ShowEditProfileUI(bool show) => hub.EditProfileUI.Show(show);

        public void ShowNameChangeUI(bool show) => hub.NameChangeUI.Show(show);

        public void ShowConfirmSwitchUI(bool show) => hub.ConfirmSwitchUI.Show(show);

        public void ShowDeleteAccountUI(bool show) => hub.DeleteAccountUI.Show(show);

        public void ShowSignOutUI(bool show) => hub.SignOutUI.Show(show);

        public void ShowAccountUpdateUI(bool show) => hub.AccountUpdateUI.Show(show);

        public void ShowRestartUI(bool show) => hub.RestartUI.Show(show);

        public void ShowSignInResultUI(bool show) => hub.SignInResultUI.Show(show);

        public void ShowQuitPopup(bool show) => hub.QuitPopup.Show(show);

        public void ShowRemoveAdsPopup(bool show) => hub.RemoveAdsPopup.Show(show);

        public void ShowPurchaseProgress() => hub.PurchaseProgress.Show();

        public void HidePurchaseProgress() => hub.PurchaseProgress.Close();

        public void ShowFullScreenProgress() => hub.FullScreenProgress.Show();

        public void HideFullScreenProgress() => hub.FullScreenProgress.Close();

        /// <summary>Null until that warning was first shown.</summary>
        public SceneObject? GetEventWarningUI(EventWarningSurface surface) => hub.EventWarningOf(surface).Existing;

        // The surface picks the warning, so showing or hiding one says nothing to the warnings of
        // other surfaces.
        public void ShowEventWarning(EventWarningSurface surface, bool show) => hub.EventWarningOf(surface).Show(show);

        public void ShowUseBooster(bool show, Booster? booster = null)
        {
            // The popup is fetched only when showing with a booster, and gets it before Show runs,
            // so that it doesn't open without it. Hiding, or a null booster, skips this step but
            // still reaches Show.
            var popup = show && booster != null ? hub.UseBoosterUI.Get<UseBoosterPopup>() : null;
            if (popup != null) popup.SetBooster(booster);
            hub.UseBoosterUI.Show(show);
        }

        /// <summary>Hides what a level ends with.</summary>
        public void HidePanels()
        {
            // Closes both, so the caller needn't know whether the level was won or lost.
            hub.LevelSuccessUI.Close();
            hub.LevelFailUI.Close();
        }
    }
}
