using Engine.Loop;

namespace DorvoBrumo.IAP;

/// <summary>The purchase that this run waits for: it goes to the store after a moment, and is given up if no answer comes.</summary>
/// <param name="fail">Ends the purchase, for a reason.</param>
sealed class Checkout(StoreConnection connection, StoreWatch storeWatch, Action<InFlightPurchase, string> fail)
{
    /// <summary>The store's reason for whatever has no other.</summary>
    public const string UnknownReason = "Unknown";

    public const string DroppedReason = "DroppedBeforeStoreCall";

    /// <summary>The time that the store gets to finish an earlier purchase of the same product.</summary>
    const float ConsumeSeconds = 2;

    /// <summary>Null if none is under way.</summary>
    public StartedPurchase? Current { get; private set; }

    public StartedPurchase Begin(InFlightPurchase record, Action<bool>? onComplete) =>
        Current = new StartedPurchase(record, onComplete);

    /// <summary>The one under way, if it has that id.</summary>
    public StartedPurchase? Find(string? guid) => Current?.Guid == guid ? Current : null;

    /// <summary>Ends the wait for the purchase, if it is the one under way.</summary>
    public StartedPurchase? Take(string? guid)
    {
        var started = Find(guid);
        if (started != null) Current = null;
        return started;
    }

    public void Drop() => Current = null;

    public async Promise BringToStoreAsync(StoreProduct product, StartedPurchase purchase)
    {
        await IAPService.WaitRealSeconds(IAPService.StoreCallDelaySeconds);
        if (Current == purchase && storeWatch.IsUnconsumed(product.Id))
        {
            storeWatch.TryConsume(product.Id);
            await IAPService.WaitRealSeconds(ConsumeSeconds);
        }

        if (Current == purchase)
        {
            if (TryInitiate(product, purchase)) await GiveUpIfUnanswered(purchase);
            else if (Current == purchase) fail(purchase.Record, UnknownReason);

            // A restore drops the purchase while the store's dialog is open.
            purchase.Answer(false);
            return;
        }

        Log.Warning(
            $"[IAP] Purchase of '{product.Id}' never reached the store: the attempt was dropped during the pre-store delay.");
        if (Current == null) fail(purchase.Record, DroppedReason);
        else InFlightPurchases.Forget(product.Id, purchase.Guid);
        purchase.Answer(false);
    }

    bool TryInitiate(StoreProduct product, StartedPurchase purchase)
    {
        try
        {
            connection.Store!.InitiatePurchase(product, purchase.Guid, purchase.Record.Buyer);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    async Promise GiveUpIfUnanswered(StartedPurchase purchase)
    {
        for (double end = Time.SinceStart + IAPService.StoreTimeoutSeconds; Current == purchase && Time.SinceStart < end;)
        {
            await IAPService.WaitRealSeconds(1);
            if (connection.Store!.IsWaitingForPlayer) end = Time.SinceStart + IAPService.StoreTimeoutSeconds;
        }

        if (Current == purchase) fail(purchase.Record, IAPService.UnansweredReason);
    }
}
