using DorvoBrumo.Backend.Version;

namespace Core.UI;

/// <summary>Says that the other account needs a newer version of the game.</summary>
public sealed class AccountUpdatePopup : ConfirmationPopup
{
    [Authored] SceneObject m_updateButton = null!;

    public static AccountUpdatePopup? Instance =>
        UIController.FindSlot(static hub => hub.AccountUpdateUI)?.Get<AccountUpdatePopup>();

    /// <summary>Whether the player wants to update.</summary>
    public Promise<bool> ConfirmAsync()
    {
        m_updateButton.SetActive(ForcedUpdateService.Instance.HasStore);
        return AskAnewAsync();
    }
}
