using Core.Shop.Data;
using Engine.Loop;
using static Core.Shop.Data.GameResourceType;
using Line = (Core.Shop.Data.GameResourceType Type, long Amount);

namespace Core.LiveOps.StepOffer;

/// <summary>The built-in ladders. Unlimited lives are counted in minutes.</summary>
public sealed partial class StepOfferSettings
{
    public static List<StepOfferStepSnapshot> DefaultClassicLadder() =>
    [
        Free((Coin, 50)), Free((InfiniteLives, 15)),
        Paid(1, (Coin, 600), (FairyDust, 1), (BigBall, 1)),
        Free((Piercing, 1)),
        Paid(2, (Coin, 1500), (Piercing, 1), (BigBall, 1)),
        Free((Coin, 400)), Free((InfiniteMoves, 1), (InfiniteLives, 60)), Free((FairyDust, 2)), Free((Barrage, 1)),
        Paid(3, (Coin, 3000), (BigBall, 2), (InfiniteMoves, 3)),
        Free((Coin, 600)), Free((Barrage, 1)), Free((FairyDust, 2)), Free((Piercing, 2)),
        Free((Coin, 1900), (FairyDust, 1), (InfiniteLives, 120)),
        Paid(4, (Coin, 5000), (BigBall, 2), (InfiniteMoves, 4)),
        Free((Coin, 2000)), Free((Barrage, 2)), Free((Piercing, 3)), Free((InfiniteMoves, 2)),
        Free((Coin, 4700), (FairyDust, 5), (BigBall, 2), (InfiniteLives, 180)),
        Paid(5, (Coin, 10000), (BigBall, 4), (InfiniteMoves, 6)),
        Free((Coin, 4000)), Free((Barrage, 4)), Free((Piercing, 6)), Free((InfiniteMoves, 6)),
        Free((Coin, 6700), (FairyDust, 9), (BigBall, 5), (InfiniteLives, 480)),
        Paid(6, (Coin, 18000), (BigBall, 8), (InfiniteMoves, 12)),
        Free((Coin, 8000)), Free((Barrage, 6)), Free((Piercing, 10)), Free((InfiniteMoves, 7)),
        Free((Coin, 10500), (FairyDust, 14), (BigBall, 6), (InfiniteLives, 1440)),
    ];

    static List<IReadOnlyList<StepOfferStepSnapshot>> DefaultAdLadders() =>
    [
        Videos((Coin, 50), (Coin, 75), (InfiniteLives, 15), (Coin, 150), (Barrage, 1), (Coin, 200), (Coin, 250),
            (InfiniteLives, 30),
            (Coin, 350), (BigBall, 1), (Coin, 400), (Coin, 450), (InfiniteLives, 60), (Coin, 550), (InfiniteMoves, 1)),
        Videos((Coin, 30), (Coin, 50), (InfiniteLives, 15), (Coin, 100), (Barrage, 1), (Coin, 100), (Coin, 120),
            (InfiniteLives, 30),
            (Coin, 160), (BigBall, 1), (Coin, 180), (Coin, 200), (InfiniteLives, 60), (Coin, 240), (InfiniteMoves, 1)),
    ];

    static StepOfferStepSnapshot Free(params Line[] rewards) => Step(StepOfferRewardKind.Free, null, rewards);

    static StepOfferStepSnapshot Paid(int sku, params Line[] rewards) =>
        Step(StepOfferRewardKind.IAP, $"{App.Identifier}.videvererado{sku}", rewards);

    static List<StepOfferStepSnapshot> Videos(params Line[] rewards) =>
        [.. rewards.Select(static reward => Step(StepOfferRewardKind.Ad, null, [reward]))];

    static StepOfferStepSnapshot Step(StepOfferRewardKind kind, string? productId, Line[] rewards) => new()
    {
        Kind = kind,
        ProductId = productId,
        Rewards = [.. rewards.Select(static line => new ShopReward { Type = line.Type, Amount = line.Amount })],
    };
}
