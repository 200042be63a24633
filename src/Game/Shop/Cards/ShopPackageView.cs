using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.UI;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Core.Shop;

/// <summary>The card of a pack of coins.</summary>
public sealed class ShopPackageView : ShopCard
{
    [Authored] Text m_textAmount = null!;

    public void Initialize(ShopManifestEntry entry)
    {
        Sell(entry);
        m_textAmount.Value = NumberFormat.Grouped(entry.GetRewardAmount(GameResourceType.Coin));
        ShowIcon(entry);
        ShowBadge(entry.Badge);
    }

    /// <summary>Shows a pack of the server's, with the picture of the catalogue's pack that is nearest in size.</summary>
    public void Initialize(ShopOfferDto offer, string? storefrontKey, string? shopVersion)
    {
        Sell(offer, storefrontKey, shopVersion);
        long coins = offer.RewardAmount("coin");
        m_textAmount.Value = NumberFormat.Grouped(coins);
        ShowIcon(ShopProductRegistrar.Rows
            .Where(static row => row is { ShowInList: true, IsSpecialOffer: false })
            .MinBy(row => Math.Abs((double)row.GetRewardAmount(GameResourceType.Coin) - coins)));
    }
}
