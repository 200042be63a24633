using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Builds the computed values of <see cref="EconomyTransaction.Source"/>.</summary>
public static class EconomySources
{
    public static string Event(string liveopsName) => "event_" + liveopsName;

    public static string Offer(string offerType) => offerType;

    /// <summary>The source under which an expired timed reward's minutes are reported as spent.</summary>
    public static string TimedExpired(GameResourceType type) => ResourceNames.Of(type) + "_expired";
}
