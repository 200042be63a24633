using Core.Shop.Data;

namespace Core.LiveOps.StepOffer;

/// <summary>A step as the settings hold it and a running offer saves it.</summary>
public sealed class StepOfferStepSnapshot
{
    public StepOfferRewardKind Kind { get; set; }

    /// <summary>Only a bought step has one.</summary>
    public string? ProductId { get; set; }

    public List<ShopReward> Rewards { get; set; } = [];

    public static StepOfferStepSnapshot From(StepOfferStepConfig? step) => Of(step?.Kind, step?.ProductId, step?.Rewards);

    public static StepOfferStepSnapshot From(StepOfferStepDto? step) =>
        Of(step?.Kind, step?.ProductId, LiveOpsRewardDtos.ToShopRewards(step?.Rewards));

    /// <summary>A missing step becomes a free one without rewards, so that the others keep their numbers.</summary>
    public static List<StepOfferStepSnapshot> CopyLadder(IEnumerable<StepOfferStepSnapshot?>? ladder) =>
        [.. (ladder ?? []).Select(static step => Of(step?.Kind, step?.ProductId, step?.Rewards))];

    public bool Sells(string? productId) =>
        Kind == StepOfferRewardKind.IAP && !string.IsNullOrEmpty(productId) && ProductId == productId;

    static StepOfferStepSnapshot Of(StepOfferRewardKind? kind, string? productId, List<ShopReward>? rewards) => new()
    {
        Kind = kind ?? StepOfferRewardKind.Free,
        ProductId = kind == StepOfferRewardKind.IAP ? productId : null,
        Rewards = LiveOpsRewardDtos.Copy(rewards),
    };
}
