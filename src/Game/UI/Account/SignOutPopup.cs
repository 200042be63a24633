/*
 * Callers await ConfirmAsync, which returns the bool promise of the base class's AskAnewAsync
 * unchanged.
 */
namespace Core.UI;

/// <summary>Asks before a sign-out.</summary>
public sealed class SignOutPopup : ConfirmationPopup
{
    public static SignOutPopup? Instance => UIController.FindSlot(static hub => hub.SignOutUI)?.Get<SignOutPopup>();

    public Promise<bool> ConfirmAsync() => AskAnewAsync();
}
