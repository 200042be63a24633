using Core.Texts;
using Engine.UI;

namespace Core.UI;

/// <summary>Asks before the present game is left for a new one.</summary>
public sealed class DeleteAccountPopup : ConfirmationPopup
{
    [Authored] Text m_title = null!;
    [Authored] Text m_body = null!;
    [Authored] Text m_actionLabel = null!;

    public static DeleteAccountPopup? Instance =>
        UIController.FindSlot(static hub => hub.DeleteAccountUI)?.Get<DeleteAccountPopup>();

    public Promise<bool> Show(string title, string body, string action)
    {
        (m_title.Value, m_body.Value, m_actionLabel.Value) = (title, body, action);
        return AskAnewAsync();
    }

    public Promise<bool> ConfirmNewGameAsync(string provider) => Show(
        Loc.Get("account.new_game_title"), Loc.Get("account.new_game_body", ("provider", provider)),
        Loc.Get("account.new_game_button"));
}
