using Core.LiveOps;
using Core.UI;
using Game.Tests.UI;

namespace Toolbox.Tests.UI;

public sealed class ScreenShortcutsTests : HubTest
{
    [Fact]
    public void Each_shortcut_shows_and_hides_its_own_screen()
    {
        (Action<bool> Show, ScreenSlot Screen)[] shortcuts =
        [
            (Hub.ShowSettingsUI, Hub.SettingsUI), (Hub.ShowGameplaySettingsUI, Hub.GameplaySettingsUI),
            (Hub.ShowTermsPrivacyUI, Hub.TermsPrivacyUI), (Hub.ShowProfileUI, Hub.ProfileUI),
            (Hub.ShowEditProfileUI, Hub.EditProfileUI), (Hub.ShowNameChangeUI, Hub.NameChangeUI),
            (Hub.ShowConfirmSwitchUI, Hub.ConfirmSwitchUI), (Hub.ShowDeleteAccountUI, Hub.DeleteAccountUI),
            (Hub.ShowSignOutUI, Hub.SignOutUI), (Hub.ShowAccountUpdateUI, Hub.AccountUpdateUI),
            (Hub.ShowRestartUI, Hub.RestartUI), (Hub.ShowSignInResultUI, Hub.SignInResultUI),
            (Hub.ShowQuitPopup, Hub.QuitPopup), (Hub.ShowRemoveAdsPopup, Hub.RemoveAdsPopup),
            (show => Hub.ShowUseBooster(show), Hub.UseBoosterUI),
            (show => Hub.ShowEventWarning(EventWarningSurface.Quit, show), Hub.EventWarningQuitUI),
        ];
        foreach (var (show, screen) in shortcuts)
        {
            show(true);
            Assert.True(screen.IsShown, screen.Template);
            show(false);
            RunSeconds(0.3);
            Assert.False(screen.IsShown, screen.Template);
        }
    }
}
