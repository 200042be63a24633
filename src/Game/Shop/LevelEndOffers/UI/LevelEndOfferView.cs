using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>A single card for a product of the shop's catalogue, whose purchase also continues the level.</summary>
public sealed class LevelEndOfferView : LevelEndOfferViewBase
{
    [Authored] List<RewardText> m_rewardTexts = [];
    [Authored] Text? m_textPrice;

    /// <summary>The text's variable "n" is the number of moves.</summary>
    [Authored] LocalizedText? m_messageText;

    ShopManifestEntry? m_entry;

    protected override Text? PriceLabel => m_textPrice;

    protected override LocalizedText? MovesMessage => m_messageText;

    protected override List<Reward> Rewards => ShopProductRegistrar.RewardsOf(m_entry!);

    public void Initialize(ShopManifestEntry entry, int addMovesCount, Sprite? movesBadge, EgoShowing? showing)
    {
        m_entry = entry;
        string? offerId = ShopOfferSurface.OfferIdFor(entry);
        var context = showing?.Context(offerId) ?? new OfferContext(EgoShowing.OfferType, ShopOfferSurface.NewShowingId(), offerId);
        BindProduct(entry.ProductId, entry.PriceUSD, addMovesCount, movesBadge, showing, context, slot: null);
        foreach (var reward in m_rewardTexts)
        {
            if (reward.Label != null) reward.Label.Value = UIRewardItem.FormatCount(reward.Type, entry.GetRewardAmount(reward.Type));
        }
    }

    protected override void WarnOfDeliveryWithoutMoves() =>
        Log.Warning($"[LevelEndOffer] '{ProductId}' delivered without this popup's moves — not resuming the attempt.");

    /// <summary>The label for the amount of one resource.</summary>
    public sealed class RewardText
    {
        [Authored] public GameResourceType Type { get; set; }

        [Authored] public Text? Label { get; set; }
    }
}
