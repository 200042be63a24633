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

/// <inheritdoc/>
public sealed class OfferCustomParams : EventParameterBag<OfferCustomParams>;

/// <summary>Where one of the shop's offers is shown. The default value stands for nowhere.</summary>
public readonly struct OfferSurfaceInfo(OfferContext context, int? slotIndex, int optionsCount)
{
    public OfferContext Context { get; } = context;

    public int? SlotIndex { get; } = slotIndex;

    public int OptionsCount { get; } = optionsCount;

    public bool IsSet { get; } = true;
}

public static class OfferTriggers
{
    public static string Of(OpenCause cause) => cause == OpenCause.Auto ? "auto" : "manual";
}
