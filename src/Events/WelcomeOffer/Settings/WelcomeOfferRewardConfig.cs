using Core.Shop.Data;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>An authored package. It replaces the catalogue's row entirely, whose rewards are not paid on top.</summary>
public sealed class WelcomeOfferRewardConfig : DataAsset
{
    [Authored] string m_productId = "";
    [Authored] List<ShopReward> m_rewards = [];
    [Authored] int m_contentVersion = 1;

    public WelcomeOfferBundleDto Document => field ??= new()
    {
        ContentVersion = Math.Max(1, m_contentVersion),
        ProductId = WelcomeOfferSettings.NonBlank(m_productId),
        Rewards = m_rewards.Count > 0 ? LiveOpsRewardDtos.From(m_rewards) : null,
    };
}
