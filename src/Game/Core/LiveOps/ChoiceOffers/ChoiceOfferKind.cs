using Core.Shop.Data;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>The names under which a choice offer is known.</summary>
/// <param name="Name">In the log, such as "DorvoChoiceOffer".</param>
/// <param name="Title">The name of its products in warnings, such as "Dorvo Choice".</param>
/// <param name="OfferType">In analytics, and the beginning of its saved state's key.</param>
/// <param name="EventIdPrefix">An offer's id is this plus its start time.</param>
public sealed record ChoiceOfferKind(string Name, string Title, string OfferType, string EventIdPrefix, ShopOfferKind Seller)
{
    public string LogTag { get; } = $"[{Name}]";

    public string StateKey => OfferType + "_state";

    public string DebugEventIdPrefix => EventIdPrefix + "debug_";

    /// <summary>The flag of its rows in the catalogue.</summary>
    public string Flag => "Is" + Name;
}
