using Core.LiveOps;
using Core.Texts;
using Core.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Social;

/// <summary>
/// What the player is shown and asked. Without a popup a question counts as declined, and a result is shown as a floating
/// message.
/// </summary>
sealed class SignInScreens
{
    public const string ConnectionProblemKey = "account.connection_problem";
    public const string ProviderSignInFailedKey = "account.provider_sign_in_failed";
    public const string ProviderSignInCancelledKey = "account.provider_sign_in_cancelled";
    public const string SignInFailedKey = "account.sign_in_failed";
    public const string SaveFailedKey = "account.save_failed_try_again";
    public const string UpdateRequiredBodyKey = "account.update_required_body";

    /// <summary>Keeps the menu's flows from starting behind the progress cover.</summary>
    ReferenceCountedBlocker.Disposable m_blocker;

    public static bool IsShown(Func<UIController, ScreenSlot> pick) => UIController.FindSlot(pick)?.IsShown == true;

    public static bool IsRestartPopupShown() => IsShown(static hub => hub.RestartUI);

    public static bool IsSaveProgressShown() => IsShown(static hub => hub.SaveProgressUI);

    public static void HideSaveProgress() => UIController.FindSlot(static hub => hub.SaveProgressUI)?.Close();

    public static string Message(SocialCredentialType type, string messageKey) =>
        Loc.Get(messageKey, ("provider", SocialLoginService.ProviderDisplayName(type)));

    public static void Toast(string key) => ShowWarningText(Loc.Get(key));

    /// <summary>Asks whether this device shall move to another account.</summary>
    public static async Task<bool> ConfirmOfferAsync(
        SocialLoginAttempt attempt, SocialCredentialType type, SocialSignInResponseDto offer)
    {
        bool isNewGame = offer.Outcome == SocialSignInOutcome.NewAccountOffer;
        string provider = SocialLoginService.ProviderDisplayName(type);
        var watch = FlowWatch.Start();
        bool accepted = false;
        if (isNewGame && DeleteAccountPopup.Instance != null)
        {
            accepted = await DeleteAccountPopup.Instance.ConfirmNewGameAsync(provider);
        }
        else if (!isNewGame && ConfirmSwitchPopup.Instance != null)
        {
            accepted = await ConfirmSwitchPopup.Instance.ShowAsync(offer.Target, offer.ClaimRemovesProgress, provider);
        }

        SocialLoginAnalytics.SendConfirm(attempt, isNewGame ? "new_game" : "switch", accepted, watch.ElapsedMs, offer.OfferId);
        return accepted;
    }

    static void ShowWarningText(string text)
    {
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(text);
    }

    public void ShowProgress(bool show)
    {
        m_blocker.Dispose();
        m_blocker = show ? MainSequenceService.Instance.BlockExecution() : default;
        UIController.FindSlot(static hub => hub.FullScreenProgress)?.Show(show);
    }

    public void ShowSuccess(SocialCredentialType type) =>
        ShowResult(Message(type, "account.signed_in_with"), static (popup, text) => popup.ShowSuccess(text));

    public void ShowFail(string message, Action retry) => ShowResult(message, (popup, text) => popup.ShowFail(text, retry));

    public void ShowCancelled(SocialCredentialType type) =>
        ShowResult(Message(type, ProviderSignInCancelledKey), static (popup, text) => popup.ShowCancelled(text));

    public void ShowSignedOut() => ShowResult(Loc.Get("account.signed_out"), static (popup, text) => popup.ShowSignedOut(text));

    void ShowResult(string text, Action<SignInResultPopup, string> show)
    {
        ShowProgress(false);
        if (SignInResultPopup.Instance != null) show(SignInResultPopup.Instance, text);
        else ShowWarningText(text);
    }
}
