namespace Core.Analytics.Offers;

/// <summary>Identifies the offer and impression that an analytics event is about. Any part may be missing.</summary>
/// <param name="Type">The kind, such as "special_offer".</param>
/// <param name="InstanceId">One run or showing of the offer.</param>
/// <param name="OfferId">The offer or product itself.</param>
/// <param name="GameGuid">The attempt at a level that it belongs to.</param>
public readonly record struct OfferContext(string? Type, string? InstanceId, string? OfferId = null, string? GameGuid = null)
{
    /// <summary>Null, not empty, while no offer runs: services keep an empty id then.</summary>
    public string? InstanceId { get; } = string.IsNullOrEmpty(InstanceId) ? null : InstanceId;

    public OfferContext WithOfferId(string? offerId) => this with { OfferId = offerId };
}
