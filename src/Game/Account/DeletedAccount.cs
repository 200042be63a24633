using Core.Texts;
using Core.UI;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;

namespace DorvoBrumo.Social;

/// <summary>The server has deleted the account that was played here. Nothing of it stays, and the player reads why the game is new.</summary>
static class DeletedAccount
{
    static BackendService Backend => BackendService.Instance;

    static string? PlayerId => Backend.Auth?.DeletedPlayerId;

    /// <summary>For when the new account's save may have taken its place.</summary>
    public static void Settle()
    {
        if (PlayerId == null || PlayerSaveService.Instance.IsSwitchResetPending) return;
        Backend.Leaderboards.Forget();
        TellAsync().Forget();
    }

    static async Promise TellAsync()
    {
        await Promise.WaitUntil(static () => UIController.Instance != null && !UIController.Instance.IsBusy);
        if (PlayerId == null) return;
        Backend.Auth!.ForgetDeletedPlayer();
        if (SignInResultPopup.Instance != null) SignInResultPopup.Instance.ShowDeleted(Loc.Get("account.deleted"));
    }
}
