using Engine.Drawing;
using Engine.Loop;

namespace Core.Shop.Data;

/// <summary>A product that the game itself offers.</summary>
public sealed class ShopManifestEntry
{
    /// <summary>In a file, {app} stands for the application's id.</summary>
    [Authored]
    public string ProductId
    {
        get;
        set => field = value.Replace("{app}", App.Identifier);
    } = "";

    /// <summary>The string key of its name, which is also its title in purchase records.</summary>
    [Authored] public string LocalizationKey { get; set; } = "";

    [Authored] public bool Consumable { get; set; } = true;

    /// <summary>Used in purchase records, and shown while the store has no price.</summary>
    [Authored] public float PriceUSD { get; set; } = 0.99f;

    /// <summary>The shop's page has a card for it.</summary>
    [Authored] public bool ShowInList { get; set; } = true;

    /// <summary>Shown on a bundle's card, not on a coin pack's.</summary>
    [Authored] public bool IsSpecialOffer { get; set; }

    [Authored] public SpecialOfferColor OfferColor { get; set; }

    [Authored] public GoldIconTypes GoldIcon { get; set; }

    [Authored] public bool ShowRibbon { get; set; }

    [Authored] public BadgeType Badge { get; set; }

    [Authored] public bool RemovesAds { get; set; }

    /// <summary>0 removes ads permanently.</summary>
    [Authored] public int RemoveAdsMinutes { get; set; }

    [Authored] public NoAdsVisibility AdRemovalVisibility { get; set; }

    /// <summary>The key of the flag that is set on purchase and hides the product from then on.</summary>
    [Authored] public string HideAfterPurchaseKey { get; set; } = "";

    /// <summary>The purchase also grants the moves stored in <see cref="LevelEndOfferMoves"/>.</summary>
    [Authored] public bool LevelEndOffer { get; set; }

    [Authored] public bool IsProgressOffer { get; set; }

    [Authored] public bool IsStepOffer { get; set; }

    [Authored] public bool IsPushTheTempo { get; set; }

    [Authored] public bool IsWelcomeOffer { get; set; }

    [Authored] public bool IsOnePlusOneOffer { get; set; }

    [Authored] public bool IsDorvoChoiceOffer { get; set; }

    [Authored] public bool IsDynamicDorvoChoiceOffer { get; set; }

    /// <summary>Marks the progress offer's product for players who have bought before.</summary>
    [Authored] public bool ShowToPayersOnly { get; set; }

    [Authored] public Sprite? Icon { get; set; }

    /// <summary>Paid on top of whatever the offer that sells the product pays itself.</summary>
    [Authored] public List<ShopReward> Rewards { get; set; } = [];

    /// <summary>The offers that sell it; none for the shop's own products.</summary>
    public IEnumerable<ShopOfferKind> Sellers => Enum.GetValues<ShopOfferKind>().Where(IsSoldBy);

    public bool IsSoldBy(ShopOfferKind offer) => offer switch
    {
        ShopOfferKind.Progress => IsProgressOffer,
        ShopOfferKind.Step => IsStepOffer,
        ShopOfferKind.PushTheTempo => IsPushTheTempo,
        ShopOfferKind.Welcome => IsWelcomeOffer,
        ShopOfferKind.OnePlusOne => IsOnePlusOneOffer,
        ShopOfferKind.DorvoChoice => IsDorvoChoiceOffer,
        _ => IsDynamicDorvoChoiceOffer,
    };

    public long GetRewardAmount(GameResourceType type) =>
        Rewards.Where(reward => reward.Type == type).Sum(static reward => reward.Amount);
}
