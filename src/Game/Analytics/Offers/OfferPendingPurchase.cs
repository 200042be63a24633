using System.Text.Json.Serialization;

namespace Core.Analytics.Offers;

/// <summary>A purchase that was started and has no result yet. Serialized as it is.</summary>
public sealed class OfferPendingPurchase
{
    public string? PurchaseGuid { get; set; }

    public string? OfferType { get; set; }

    public string? OfferInstanceId { get; set; }

    public string? OfferId { get; set; }

    public string? ProductId { get; set; }

    public int? StepNumber { get; set; }

    /// <summary>Which of the cards the player chose.</summary>
    public int? SlotIndex { get; set; }

    public int OptionsCount { get; set; } = 1;

    public string? PrimaryItem { get; set; }

    public long? PrimaryAmount { get; set; }

    public string? ItemsJson { get; set; }

    public string? Placement { get; set; }

    public string? GameGuid { get; set; }

    /// <summary>UTC, in Unix milliseconds.</summary>
    public long CreatedMs { get; set; }

    [JsonIgnore] public OfferContext Context => new(OfferType, OfferInstanceId, OfferId, GameGuid);

    [JsonIgnore]
    public OfferItems Items
    {
        get => new(PrimaryItem, PrimaryAmount, ItemsJson);
        set => (PrimaryItem, PrimaryAmount, ItemsJson) = value;
    }
}
