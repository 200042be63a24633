using Core.Shop.Data;
using static Core.Shop.Data.GameResourceType;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>What a choice offer sells: its packages from left to right, and one product that holds them all.</summary>
public sealed record ChoiceOfferGoods(IReadOnlyList<ChoiceOfferPackageDto> Packages, string BuyAllProductId)
{
    public bool IsSellable => Packages.Count > 0 && Packages.All(static package => package.IsValid)
        && !string.IsNullOrWhiteSpace(BuyAllProductId);

    /// <summary>Sold where neither a document nor a tuning asset says otherwise.</summary>
    public static ChoiceOfferGoods BuiltIn(string productPrefix) => new(
    [
        new(productPrefix + 1, [new(BigBall, 2)]),
        new(productPrefix + 2, [new(Barrage, 1), new(BigBall, 1)]),
        new(productPrefix + 3, [new(Barrage, 1), new(BigBall, 3), new(InfiniteMoves, 2)]),
    ], productPrefix + "all");

    public bool IsBuyAll(string? productId) => !string.IsNullOrEmpty(productId) && productId == BuyAllProductId;

    /// <summary>Buy All comes after the packages. Null for a product that isn't sold here.</summary>
    public int? SlotIndexFor(string? productId)
    {
        if (IsBuyAll(productId)) return Packages.Count;
        for (int i = 0; i < Packages.Count && !string.IsNullOrEmpty(productId); i++)
        {
            if (Packages[i].ProductId == productId) return i;
        }

        return null;
    }

    /// <summary>For analytics: "1", "2" and on, or "all".</summary>
    public string? PackageLabelFor(string? productId) => IsBuyAll(productId) ? "all" : (SlotIndexFor(productId) + 1)?.ToString();

    public List<ShopReward> RewardsFor(string? productId) =>
        IsBuyAll(productId) ? [.. Packages.SelectMany(static package => package.ToShopRewards())]
        : SlotIndexFor(productId) is { } slot ? Packages[slot].ToShopRewards()
        : [];
}
