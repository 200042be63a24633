using Core.Shop;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>Checks all goods of an offer against the catalogue. Each mistake is a warning; nothing is changed.</summary>
sealed class ChoiceOfferGoodsCheck(ChoiceOfferKind kind)
{
    /// <summary>The products whose rows have been checked.</summary>
    readonly HashSet<string> m_sold = [];

    public void WarnOfNoSource(string documentKey) =>
        Warn($"No remote document ({documentKey}) and no tuning asset on the service — the baked placeholder packages sell.");

    /// <param name="prefix">Names the set in the warnings.</param>
    public void Check(string prefix, ChoiceOfferGoods goods)
    {
        List<string> products = [];
        foreach (var (index, package) in goods.Packages.Index())
        {
            string label = $"{prefix}package [{index + 1}]";
            if (string.IsNullOrWhiteSpace(package.ProductId)) Warn($"{label}: no ProductId — the offer never triggers.");
            else products.Add(package.ProductId);
            if (package.ValidRewardCount == 0) Warn($"{label}: no valid reward — the offer never triggers.");
        }

        HashSet<string> seen = [];
        foreach (string product in products.Append(goods.BuyAllProductId))
        {
            if (!seen.Add(product))
            {
                Warn($"{prefix}'{product}' is sold by more than one column — "
                    + "every package and Buy All need their own SKU so a receipt maps to one grant.");
            }
            else if (m_sold.Add(product)) CheckRow(product);
        }
    }

    /// <param name="sellers">Who might have sold them, such as "package or Buy All".</param>
    public void WarnOfUnsoldRows(string sellers)
    {
        var rows = ShopProductRegistrar.RowsOf(kind.Seller);
        foreach (var row in rows.Where(row => row.ProductId.Length > 0 && !m_sold.Contains(row.ProductId)))
            Warn($"manifest entry '{row.ProductId}' is flagged {kind.Flag} but no {sellers} sells it.");
    }

    void Warn(string message) => Log.Warning($"{kind.LogTag} {message}");

    void CheckRow(string product)
    {
        if (ShopProductRegistrar.RowsOf(kind.Seller).Find(row => row.ProductId == product) is not { } row)
        {
            Warn($"no {kind.Flag} entry for '{product}' in the shop manifest. "
                + "The SKU won't be registered with IAPService, so it can't be bought.");
            return;
        }

        if (row.Rewards.Count > 0)
        {
            Warn($"manifest entry '{product}' has {row.Rewards.Count} reward(s). {kind.Title} SKUs must have an EMPTY Rewards "
                + "list — the package's rewards come from the document and are granted by the service, so this would pay the "
                + "player twice.");
        }

        if (!row.Consumable)
        {
            Warn($"manifest entry '{product}' is non-consumable. Keep it Consumable: the SKU is sold again every offer, "
                + "and a non-consumable's owned-replay would re-grant on every launch.");
        }

        if (row.RemovesAds)
        {
            Warn($"manifest entry '{product}' removes ads. Author a TimedNoAds reward line in the document instead, "
                + "so the ad-free window is part of the tunable package.");
        }
    }
}
