using Core.Analytics.Offers;
using Core.Gameplay;

namespace Core.Shop;

/// <summary>The analytics state of one showing of the level-end offers.</summary>
public sealed class EgoShowing
{
    public const string OfferType = "level_end_offer";
    public const string CloseClosed = "closed";
    public const string ClosePurchased = "purchased";
    public const string CloseContinueCoins = "continue_coins";
    public const string CloseContinueAd = "continue_ad";
    public const string CloseReplaced = "replaced";

    const int VeteranDays = 30;

    public string InstanceId { get; } = ShopOfferSurface.NewShowingId();

    public string? GameGuid { get; } = LevelController.SessionId;

    public string? Variant { get; } = Egos.Variant;

    public int InstallDays { get; } = Egos.InstallDays;

    public bool IsPayer { get; } = Egos.IsPayer;

    public string? Segment => SegmentOf(Variant, InstallDays, IsPayer);

    /// <summary>The number of pages.</summary>
    public int OptionsCount { get; set; } = 1;

    public string? CloseReason { get; set; }

    public static string? SegmentOf(string? variant, int installDays, bool payer) =>
        variant != "b" ? null : installDays < VeteranDays || payer ? "other" : "non_payer_30d";

    public OfferContext Context(string? sku) => new(OfferType, InstanceId, sku, GameGuid);

    public OfferCustomParams Custom() => OfferCustomParams.Create()
        .Add("variant", Variant)
        .Add("segment", Segment)
        .Add("user_age_days", InstallDays)
        .Add("payer_variant", IsPayer ? 1 : 0);
}
