using Desktop.Store;
using DorvoBrumo.IAP;

namespace Driver;

/// <summary>
/// Sets how the stand-in store responds. By default it shows its confirmation sheet: <c>tap ConfirmPurchase</c>.
/// </summary>
static class StoreCommands
{
    public static StandInStore Store => (StandInStore)IAPService.Store!;

    [Command("store ask", "it shows its sheet, as at every start")]
    static void Ask(Session session) => Store.Behaviour = StoreBehaviour.Ask;

    [Command("store accept", "purchases go through without the sheet, 1.5 seconds after the tap")]
    static void Accept(Session session) => Store.Behaviour = StoreBehaviour.Accept;

    [Command("store refuse", "purchases fail")]
    static void Refuse(Session session) => Store.Behaviour = StoreBehaviour.Refuse;

    [Command("store defer", "purchases wait for \"store approve\"")]
    static void Defer(Session session) => Store.Behaviour = StoreBehaviour.Defer;

    [Command("store approve", "the deferred purchases are paid")]
    static void Approve(Session session) => Store.ApproveDeferred();

    [Command("store decline", "the deferred purchases are declined")]
    static void Decline(Session session) => Store.DeclineDeferred();

    [Command("store late", "purchases are paid, and reported ten seconds later")]
    static void Late(Session session) => Store.Behaviour = StoreBehaviour.Late;

    [Command("store twice", "purchases are paid, and reported twice")]
    static void Twice(Session session) => Store.Behaviour = StoreBehaviour.Twice;

    [Command("store never", "purchases are paid, and reported only at the next start")]
    static void Never(Session session) => Store.Behaviour = StoreBehaviour.Never;

    [Command("store begin PRODUCT", "asks for it without any screen, and doesn't wait")]
    static void Begin(Session session, string productId)
    {
        if (IAPService.Instance.IsInitialized) IAPService.Instance.Buy(productId, null);
    }

    [Command("store buy PRODUCT", "buys it without any screen, and waits for the delivery")]
    static void Buy(Session session, string productId)
    {
        session.RunUntil(static () => IAPService.HasInstance && IAPService.Instance.IsInitialized, 5);
        var before = Store.Behaviour;
        Store.Behaviour = StoreBehaviour.Accept;
        if (!IAPService.Instance.Buy(productId, null)) throw session.Failure("the purchase was refused");
        session.RunUntil(static () => !IAPService.Instance.IsPurchaseInFlight, 5);
        Store.Behaviour = before;
    }

    [Topic("store", "ready, busy, paid, unfinished, purchases (in the game's history), adsRemoved", OnRequest = true)]
    static object State() => new
    {
        Ready = IAPService.Instance.IsInitialized,
        Busy = IAPService.Instance.IsPurchaseInFlight,
        Paid = Store.Receipts.All.Count,
        Unfinished = Store.Receipts.All.Count(static receipt => !receipt.IsFinished),
        Purchases = IAPService.Instance.History.PurchaseCount,
        AdsRemoved = IAPService.Instance.RemoveAdsOwned,
    };
}
