using Core.Shop.Data;

namespace Core.Economy;

/// <summary>Texts for <see cref="EconomyTransaction.Source"/> that are made of something else.</summary>
public static class EconomySources
{
    public static string Event(string liveopsName) => "event_" + liveopsName;

    public static string Offer(string offerType) => offerType;

    /// <summary>The end of a timed reward, which gives back its minutes.</summary>
    public static string TimedExpired(GameResourceType type) => ResourceNames.Of(type) + "_expired";
}
