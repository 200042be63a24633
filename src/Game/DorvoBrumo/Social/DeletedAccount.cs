using Core;
using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.Social;

/// <summary>The server has deleted the account that was played here. Nothing of it stays, and the player reads why the game is new.</summary>
static class DeletedAccount
{
    static BackendService Backend => BackendService.Instance;

    static bool IsPending => Backend.Auth?.DeletedPlayerId != null;

    /// <summary>For when the new account's save may have taken its place.</summary>
    public static void Settle()
    {
        if (!IsPending || PlayerSaveService.Instance.IsSwitchResetPending) return;
        Backend.ForgetLeaderboards();
        TellAsync().Forget();
    }

    static async Promise TellAsync()
    {
        await Promise.WaitUntil(static () => UIController.Instance != null && !UIController.Instance.IsBusy);
        if (!IsPending) return;
        Backend.Auth!.ForgetDeletedPlayer();
        if (SignInResultPopup.Instance != null) SignInResultPopup.Instance.ShowDeleted(Loc.Get("account.deleted"));
    }
}
