/*
 * Each public method picks a title key, a button key and an icon, and passes them with the
 * caller's message to the private Show, which fills the popup and opens it. A click on the button
 * closes it, then runs the stored retry. Only ShowFail supplies one, so elsewhere the button just
 * closes.
 */
using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>Says how a sign-in or sign-out has ended.</summary>
public sealed class SignInResultPopup : Popup
{
    const string ContinueKey = "common.continue";

    [Authored] Text m_title = null!;
    [Authored] Text m_message = null!;
    [Authored] Text m_actionLabel = null!;
    [Authored] SceneObject m_successIcon = null!;
    [Authored] SceneObject m_failIcon = null!;

    /// <summary>What has failed, for the button to do again.</summary>
    Action? m_retry;

    public static SignInResultPopup? Instance => UIController.FindSlot(static hub => hub.SignInResultUI)?.Get<SignInResultPopup>();

    public void ShowSuccess(string message) => Show("account.sign_in_success_title", ContinueKey, isSuccess: true, message);

    public void ShowFail(string message, Action retry) =>
        Show("account.sign_in_fail_title", "popup.fail.try_again", isSuccess: false, message, retry);

    public void ShowCancelled(string message) => Show("account.sign_in_cancelled_title", ContinueKey, isSuccess: false, message);

    public void ShowSignedOut(string message) => Show("account.signed_out_title", ContinueKey, isSuccess: false, message);

    public void ShowDeleted(string message) => Show("account.deleted_title", ContinueKey, isSuccess: false, message);

    [Callable]
    public void OnActionClicked()
    {
        // A second click during the closing would run the retry twice.
        if (IsClosing) return;
        Close();
        // Comes after Close, which would otherwise close the popup again if the retry reopened it
        // at once.
        m_retry?.Invoke();
    }

    void Show(string titleKey, string actionKey, bool isSuccess, string message, Action? retry = null)
    {
        // Set on each showing, also to null, so that no later result can run an earlier failure's
        // retry.
        m_retry = retry;
        (m_title.Value, m_message.Value, m_actionLabel.Value) = (Loc.Get(titleKey), message, Loc.Get(actionKey));
        m_successIcon.SetActive(isSuccess);
        m_failIcon.SetActive(!isSuccess);
        Open();
    }
}
