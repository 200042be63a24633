using System.Diagnostics.CodeAnalysis;

namespace Core.Analytics.Offers;

/// <summary>Pending purchases, saved across restarts: a store may answer days later.</summary>
public static class OfferPurchaseLedger
{
    static readonly TimeSpan s_maxAge = TimeSpan.FromDays(30);

    static SavedState<List<OfferPendingPurchase>> s_saved = OpenSave();

    /// <summary>In the order in which they began.</summary>
    public static List<OfferPendingPurchase> Entries => s_saved.Value;

    public static void Save() => s_saved.Save();

    public static OfferPendingPurchase Begin(
        OfferContext ctx, string? productId, int? stepNumber, OfferItems items,
        int? slotIndex, int optionsCount, string? placement)
    {
        var entry = new OfferPendingPurchase
        {
            PurchaseGuid = Guid.NewGuid().ToString("N"),
            OfferType = ctx.Type,
            OfferInstanceId = ctx.InstanceId,
            OfferId = ctx.OfferId,
            GameGuid = ctx.GameGuid,
            ProductId = productId,
            StepNumber = stepNumber,
            Items = items,
            SlotIndex = slotIndex,
            OptionsCount = optionsCount,
            Placement = placement,
            CreatedMs = TimeUtility.UnixMilliseconds,
        };
        Entries.Add(entry);
        Save();
        return entry;
    }

    public static bool TryGetByGuid(string? purchaseGuid, [NotNullWhen(true)] out OfferPendingPurchase? entry)
    {
        entry = string.IsNullOrEmpty(purchaseGuid) ? null : Entries.Find(each => each.PurchaseGuid == purchaseGuid);
        return entry != null;
    }

    public static bool TryGetByProduct(string? productId, [NotNullWhen(true)] out OfferPendingPurchase? entry)
    {
        entry = string.IsNullOrEmpty(productId) ? null : Entries.Find(each => each.ProductId == productId);
        return entry != null;
    }

    /// <summary>For an offer that gives something else than it showed.</summary>
    public static void SetGrantedItems(string? purchaseGuid, OfferItems items)
    {
        if (!TryGetByGuid(purchaseGuid, out var entry)) return;
        entry.Items = items;
        Save();
    }

    public static void Remove(string? purchaseGuid)
    {
        if (!string.IsNullOrEmpty(purchaseGuid) && Entries.RemoveAll(entry => entry.PurchaseGuid == purchaseGuid) > 0) Save();
    }

    /// <summary>Drops pending purchases that are too old to be answered.</summary>
    public static void PruneExpired()
    {
        long oldest = TimeUtility.UnixMilliseconds - (long)s_maxAge.TotalMilliseconds;
        var expired = Entries.FindAll(entry => entry.CreatedMs < oldest);
        if (expired.Count == 0) return;
        foreach (var entry in expired)
            OfferAnalytics.SendPurchaseFailed(entry.Context, entry.PurchaseGuid, entry.ProductId, "store", "timeout");
        Entries.RemoveAll(expired.Contains);
        Save();
    }

    static SavedState<List<OfferPendingPurchase>> OpenSave() =>
        new("offer_pending_purchases", "[OfferPurchaseLedger]", ConfigFlags.Default);
}
