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

/// <summary>One reward of a product or an offer, as it is authored.</summary>
public sealed class ShopReward
{
    [Authored] public GameResourceType Type { get; set; }

    [Authored] public long Amount { get; set; }
}

/// <summary>The offers that sell products of the catalogue, in the order in which they are told of a purchase.</summary>
public enum ShopOfferKind
{
    Progress,
    Step,
    PushTheTempo,
    Welcome,
    OnePlusOne,
    DorvoChoice,
    DynamicDorvoChoice,
}

/// <summary>Whether a product is listed for players who have removed ads for good.</summary>
public enum NoAdsVisibility
{
    Always = 0,
    HideIfOwned = 1,
    ShowOnlyIfOwned = 2,
}

/// <summary>The promotional label on a card's corner.</summary>
public enum BadgeType
{
    None = 0,
    Popular = 1,
    BestValue = 2,
}

/// <summary>The picture of a bundle's coins.</summary>
public enum GoldIconTypes
{
    Coins = 0,
    Sack = 1,
    Vault = 2,
}

/// <summary>The colour of a bundle's card.</summary>
public enum SpecialOfferColor
{
    Yellow = 0,
    Red = 1,
    Blue = 2,
}
