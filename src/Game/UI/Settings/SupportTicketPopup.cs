using Core.Texts;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Support;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>
/// The form in which a player writes to support. The message stays until it is sent or cleared, or another player's game comes.
/// </summary>
public sealed class SupportTicketPopup : Popup, IPlayerSaveReloadable
{
    const float SentHoldSeconds = 1;

    [Authored] Button m_closeButton = null!;
    [Authored] Button m_sendButton = null!;
    [Authored] Button m_clearButton = null!;
    [Authored] TextInput m_messageInput = null!;
    [Authored] SceneObject m_sendLabel = null!;
    [Authored] SceneObject m_sendSpinner = null!;

    bool m_sending;

    /// <summary>The account that was played when the form was last opened.</summary>
    string m_writerId = "";

    public override void OnCreate() => m_messageInput.Changed.Add(message => m_clearButton.Owner.SetActive(message.Length > 0));

    /// <summary>The save may also be a newer one of the same player.</summary>
    public void OnPlayerSaveReset()
    {
        if (PlayerSaveService.OwnerId != m_writerId) m_messageInput.Text = "";
    }

    public void Show() => Open();

    public async Promise SendAsync()
    {
        if (m_sending) return;
        string message = m_messageInput.Text.Trim();
        if (message.Length == 0)
        {
            ShowMessage("support.empty");
            return;
        }

        SetSending(true);
        bool isSent = await BugReportUtility.SendAsync(BugReportUtility.UserTopic, message);
        if (this == null) return;
        SetSending(false);
        ShowMessage(isSent ? "support.sent" : "support.failed", isSent ? SentHoldSeconds : 0);
        if (!isSent) return;
        ClearMessage();
        Close();
    }

    protected override void OnOpen() => m_writerId = PlayerSaveService.OwnerId;

    static void ShowMessage(string key, float extraHoldSeconds = 0) =>
        UIController.Instance!.ShowWarningText(Loc.Get(key), extraHoldSeconds);

    [Callable]
    void Send() => SendAsync().Forget();

    [Callable]
    void ClearMessage()
    {
        if (!m_sending) m_messageInput.Text = "";
    }

    void SetSending(bool isSending)
    {
        m_sending = isSending;
        m_sendButton.Interactable = m_closeButton.Interactable = !isSending;
        m_clearButton.Interactable = m_messageInput.Interactable = !isSending;
        m_sendLabel.SetActive(!isSending);
        m_sendSpinner.SetActive(isSending);
    }
}
