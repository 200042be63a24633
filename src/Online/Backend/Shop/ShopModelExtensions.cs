using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Reads the offers of the server's shop.</summary>
public static class ShopModelExtensions
{
    public static bool HasTag(this ShopOfferDto? offer, string tag) => offer?.Tags?.Contains(tag) == true;

    /// <summary>The last step stays once all have been bought; -1 without steps.</summary>
    public static int CurrentStepIndex(this ShopOfferDto? offer) =>
        offer?.Steps is { Count: > 0 } steps ? Math.Clamp(offer.Purchases, 0, steps.Count - 1) : -1;

    public static ShopStepDto? CurrentStep(this ShopOfferDto? offer) =>
        offer.CurrentStepIndex() is >= 0 and var index ? offer!.Steps[index] : null;

    public static string? CurrentSku(this ShopOfferDto? offer) => offer.CurrentStep()?.Sku is { Length: > 0 } sku ? sku : null;

    /// <summary>A copy that counts so many more purchases; the offer itself keeps the server's count.</summary>
    public static ShopOfferDto WithPurchases(this ShopOfferDto offer, int more) => more == 0 ? offer : new()
    {
        OfferId = offer.OfferId,
        Tags = offer.Tags,
        Steps = offer.Steps,
        ResetKey = offer.ResetKey,
        Purchases = offer.Purchases + more,
        MaxPurchases = offer.MaxPurchases,
        Condition = offer.Condition,
        Custom = offer.Custom,
        ExpiresAfterSeconds = offer.ExpiresAfterSeconds,
    };

    public static bool IsSoldOut(this ShopOfferDto offer) => offer.MaxPurchases >= 1 && offer.Purchases >= offer.MaxPurchases;

    public static float FallbackPriceUsd(this ShopOfferDto? offer) => (offer.CurrentStep()?.PriceUsdCents ?? 0) / 100f;

    public static long RewardAmount(this ShopOfferDto? offer, string rewardId) => offer.CurrentStep().Amount(rewardId);

    /// <summary>Null entries are left out.</summary>
    public static List<ShopRewardDto> Rewards(ShopStepDto? step) => [.. (step?.Rewards ?? []).OfType<ShopRewardDto>()];

    public static long Amount(this ShopStepDto? step, string rewardId) =>
        Rewards(step).Where(reward => reward.Id == rewardId).Sum(static reward => reward.Amount);
}
