/*
 * Shows the sign-in flow's progress cover, results and messages, and brings the provider list back
 * after a question. Each result goes through ShowResult, which first lifts the cover and the block
 * on the menu's flows, then uses the popup or falls back to a floating message. The screens are
 * looked up on each use, and one that isn't there counts as not shown.
 */
using Core.LiveOps;
using Core.Texts;
using Core.UI;

namespace DorvoBrumo.Social;

/// <summary>
/// What the player is shown and asked. Without a popup a question counts as declined, and a result is shown as a floating
/// message.
/// </summary>
public sealed partial class SocialLoginService
{
    const string ConnectionProblemKey = "account.connection_problem";
    const string ProviderSignInFailedKey = "account.provider_sign_in_failed";
    const string ProviderSignInCancelledKey = "account.provider_sign_in_cancelled";
    const string SignInFailedKey = "account.sign_in_failed";
    const string SaveFailedKey = "account.save_failed_try_again";
    const string UpdateRequiredBodyKey = "account.update_required_body";

    /// <summary>Keeps the menu's flows from starting behind the progress cover.</summary>
    ReferenceCountedBlocker.Disposable m_blocker;

    /// <summary>Brings the list of providers back after a question has taken its place.</summary>
    public void ReopenSaveProgress()
    {
        // The list must not come up over the restart popup or while the account is held for an
        // update.
        if (IsRestartPopupShown() || IsHeldForUpdate) return;
        // Without the settings screen the list doesn't return, so the view that was kept open
        // during the question ends here.
        if (IsShown(static hub => hub.SettingsUI)) UIController.Instance!.ShowSaveProgressUI(true);
        else SocialLoginAnalytics.CloseView("other");
    }

    /// <summary>
    /// The comparison with true turns a missing slot's null into false.
    /// </summary>
    static bool IsShown(Func<UIController, ScreenSlot> pick) => UIController.FindSlot(pick)?.IsShown == true;

    static bool IsRestartPopupShown() => IsShown(static hub => hub.RestartUI);

    static bool IsSaveProgressShown() => IsShown(static hub => hub.SaveProgressUI);

    static void HideSaveProgress() => UIController.FindSlot(static hub => hub.SaveProgressUI)?.Hide();

    static string Message(SocialCredentialType type, string messageKey) =>
        Loc.Get(messageKey, ("provider", ProviderDisplayName(type)));

    static void Toast(string key) => ShowWarningText(Loc.Get(key));

    static void ShowWarningText(string text)
    {
        // Without a UIController the text is dropped.
        if (UIController.Instance != null) UIController.Instance.ShowWarningText(text);
    }

    void ShowProgress(bool show)
    {
        // Releases the previous block first, so that two calls with true in a row still hold just
        // one, and a single call with false ends it.
        m_blocker.Dispose();
        m_blocker = show ? MainSequenceService.Instance.BlockExecution() : default;
        UIController.FindSlot(static hub => hub.FullScreenProgress)?.Show(show);
    }

    void ShowSuccess(SocialCredentialType type) =>
        ShowResult(Message(type, "account.signed_in_with"), static (popup, text) => popup.ShowSuccess(text));

    void ShowFail(string message) => ShowResult(message, static (popup, text) => popup.ShowFail(text));

    void ShowCancelled(SocialCredentialType type) =>
        ShowResult(Message(type, ProviderSignInCancelledKey), static (popup, text) => popup.ShowCancelled(text));

    void ShowSignedOut() => ShowResult(Loc.Get("account.signed_out"), static (popup, text) => popup.ShowSignedOut(text));

    void ShowResult(string text, Action<SignInResultPopup, string> show)
    {
        // Comes first, or the result would appear under the cover with the menu's flows still
        // blocked.
        ShowProgress(false);
        if (SignInResultPopup.Instance != null) show(SignInResultPopup.Instance, text);
        else ShowWarningText(text);
    }
}
