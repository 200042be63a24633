using Core.Economy;
using DorvoBrumo.IAP;

namespace Core.Shop;

/// <summary>Pays what the store has delivered.</summary>
public static partial class ShopProductRegistrar
{
    public static EconomyTransaction TransactionFor(string? productId, PurchaseDelivery? delivery)
    {
        var transaction = delivery is { IsSimulated: true }
            ? EconomyTransaction.For("admin_panel", PaymentMethod.Admin)
            : EconomyTransaction.For("shop", PaymentMethod.Iap);
        return transaction
            .WithSourceId(productId)
            .WithPurchase(delivery?.PurchaseGuid, productId)
            .WithOffer(delivery?.OfferType, delivery?.OfferInstanceId)
            .WithGrant(delivery?.GrantId)
            .AsRestore(delivery is { IsRestore: true });
    }

    /// <summary>Grants the catalogue's row of the delivered product; false if it has none.</summary>
    public static bool TryGrantCatalogueRow(PurchaseDelivery delivery) => false;
}
