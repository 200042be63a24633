using System.Numerics;
using Core.Economy;
using Core.Shop;
using Core.Texts;
using Core.UI;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The package and its price. Coins and time stand large in front, the boosters in a row below.</summary>
public sealed class WelcomeOfferScreen : PaidOfferPopup<WelcomeOfferService>
{
    const decimal DiscountFraction = 0.70m;

    [Authored] List<UIRewardItem> m_mainRewards = [];
    [Authored] List<UIRewardItem> m_boosters = [];
    [Authored] Rect m_mainRow = null!;
    [Authored] float m_rewardScale = 1;

    /// <summary>For a player who has removed the ads, the other rewards grow into the place of the time without them.</summary>
    [Authored] float m_ownedRewardScale = 1;

    [Authored] Button m_buyButton = null!;
    [Authored] StorePrice m_price = null!;
    [Authored] Text m_basePriceText = null!;
    [Authored] Text m_discountText = null!;

    /// <summary>The price before the discount, ending in .99; null without a price.</summary>
    public static string? BuildBasePrice(string localizedPrice, decimal amount) => amount > 0
        ? PriceText.ReplaceAmount(localizedPrice, Math.Ceiling((amount + 0.01m) / (1 - DiscountFraction)) - 0.01m,
            MidpointRounding.ToEven)
        : null;

    public override void OnCreate() => m_price.Changed += () =>
        m_basePriceText.Value = BuildBasePrice(m_price.Text, m_price.Amount) ?? "";

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (!Feature.Purchased || IsPurchaseInFlight || IsClosing || Hub.PurchaseCompletedUI.IsShown) return;
        MenuFlows.Enqueue<WelcomeOfferEndRewardSequence>(isForced: true);
        Close();
    }

    [Callable]
    public void OnBuyButtonClicked()
    {
        if (!Feature.Purchased) Buy(Feature.AnalyticsContext, Feature.AnalyticsItems);
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        Feature.NotifyScreenClosed();
    }

    protected override void Refresh()
    {
        Feature.FinishEvent();
        m_buyButton.Interactable = Feature.Purchased || (Feature.HasActiveEvent && !IsPurchaseInFlight);
        m_price.Show(Feature.ProductId);
        m_discountText.Value = Loc.Get("progress_offer.discount", ("n", (int)(DiscountFraction * 100)));
        ShowPackage(Reward.Aggregate(Feature.GetOfferRewards()));
    }

    static void Fill(List<UIRewardItem> slots, List<Reward> rewards)
    {
        foreach (var (index, slot) in slots.Index())
        {
            slot.Owner.Parent!.SetActive(index < rewards.Count);
            if (index < rewards.Count) slot.SetData(rewards[index]);
        }
    }

    void ShowPackage(IReadOnlyList<Reward> package)
    {
        var shown = OfferRewards.WorthShowing(package);
        var isBooster = shown.ToLookup(static reward => RewardTypes.IsBooster(reward.Type));
        Fill(m_mainRewards, [.. isBooster[false]]);
        Fill(m_boosters, [.. isBooster[true]]);
        float width = m_mainRewards.Take(isBooster[false].Count()).Sum(static slot => slot.Owner.Parent!.Get<Rect>()!.Width);
        float scale = shown.Count < package.Count ? m_ownedRewardScale : m_rewardScale;
        m_mainRow.Owner.LocalScale = new Vector3(MathF.Min(scale, m_mainRow.Width / width));
    }
}
