using DorvoBrumo.Backend;
using DorvoBrumo.IAP;

namespace DorvoBrumo.Social;

/// <summary>
/// The guest's account that this device has left for another one. As long as it only visits that one, it leads back to the guest,
/// and so does what the store still owes. If the device becomes the other account's own, nobody reaches the guest any more, and the
/// other account gets it.
/// </summary>
static class LeftGuest
{
    const string PlayerKey = "left_guest_player_id";

    public static void Remember(string playerId)
    {
        Config.Set(PlayerKey, playerId);
        GlobalSave.SaveToDisk();
    }

    public static void OnSessionChanged()
    {
        var backend = BackendService.Instance;
        if (backend.Session.AuthSessionKind != AccountSession.HomeSessionKind) return;
        if (Config.Get(PlayerKey, "") is not { Length: > 0 } guest) return;
        if (guest != backend.PlayerId) InFlightPurchases.HandOver(guest, backend.PlayerId);
        Config.Delete(PlayerKey);
        GlobalSave.SaveToDisk();
        IAPService.Instance.ReconcileWithBackend();
    }
}
