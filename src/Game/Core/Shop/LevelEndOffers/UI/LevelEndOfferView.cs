using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using Core.Texts;
using Engine.Drawing;
using Engine.UI;

namespace Core.Shop;

/// <summary>A single card for a product of the shop's catalogue, whose purchase also continues the level.</summary>
public sealed class LevelEndOfferView : LevelEndOfferViewBase
{
    public enum AmountFormat
    {
        Plain = 0,
        Multiplier = 1,

        /// <summary>The amount is minutes.</summary>
        Duration = 2,
    }

    [Authored] List<RewardText> m_rewardTexts = [];
    [Authored] Text? m_textPrice;

    /// <summary>Its variable "n" is the number of moves.</summary>
    [Authored] LocalizedText? m_messageText;

    ShopManifestEntry? m_entry;

    protected override Text? PriceLabel => m_textPrice;

    protected override LocalizedText? MovesMessage => m_messageText;

    public static string FormatAmount(long amount, AmountFormat format) => format switch
    {
        AmountFormat.Duration => DurationFormat.HoursMinutes(amount),
        AmountFormat.Multiplier => $"x{amount}",
        _ => $"{amount}",
    };

    public void Initialize(ShopManifestEntry entry, int addMovesCount, Sprite? movesBadge, EgoShowing? showing)
    {
        m_entry = entry;
        string? offerId = ShopOfferSurface.OfferIdFor(entry);
        var context = showing?.Context(offerId) ?? new OfferContext(EgoShowing.OfferType, ShopOfferSurface.NewShowingId(), offerId);
        BindProduct(entry.ProductId, entry.PriceUSD, addMovesCount, movesBadge, showing, context, slot: null);
        foreach (var reward in m_rewardTexts)
        {
            if (reward.Label != null) reward.Label.Value = FormatAmount(entry.GetRewardAmount(reward.Type), reward.Format);
        }
    }

    protected override OfferItems ItemsWith(Reward moves) => OfferItems.FromManifestEntry(m_entry, [moves]);

    protected override void WarnOfDeliveryWithoutMoves() =>
        Log.Warning($"[LevelEndOffer] '{ProductId}' delivered without this popup's moves — not resuming the attempt.");

    /// <summary>The label for the amount of one resource.</summary>
    public sealed class RewardText
    {
        [Authored] public GameResourceType Type { get; set; }

        [Authored] public Text? Label { get; set; }

        [Authored] public AmountFormat Format { get; set; }
    }
}
