using Core.Shop;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>The amounts that an offer's goods cost.</summary>
/// <param name="Packages">
/// Empty unless they can be compared with <paramref name="BuyAll"/>: all the store's, or all the catalogue's.
/// </param>
public readonly record struct ChoiceOfferPrices(IReadOnlyList<decimal> Packages, decimal BuyAll)
{
    /// <summary>What the packages cost one by one; 0 if one of the prices is unknown.</summary>
    public decimal SeparateTotal => Packages.All(static price => price > 0) ? Packages.Sum() : 0;

    public static ChoiceOfferPrices Of(ChoiceOfferGoods goods)
    {
        var products = goods.Packages.Select(static package => package.ProductId).ToList();
        bool areComparable = products.TrueForAll(product => IsFromStore(product) == IsFromStore(goods.BuyAllProductId));
        return new(areComparable ? products.ConvertAll(AmountOf) : [], AmountOf(goods.BuyAllProductId));
    }

    static decimal AmountOf(string productId) => PriceText.Of(productId).Amount;

    static bool IsFromStore(string productId) => !string.IsNullOrEmpty(IAPService.Instance.GetPriceString(productId));
}
