using Engine.Loop;

namespace Core.Analytics.Offers;

/// <summary>Analytics for the offer to remove ads, of which only one impression is open at a time.</summary>
public static class NoAdsOfferSurface
{
    static NoAdsOfferSurface() => FreshStart.Add(static () => CurrentInstanceId = null);

    public static string? CurrentInstanceId { get; set; }

    public static string EnsureInstanceId() => CurrentInstanceId ??= ShopOfferSurface.NewShowingId();
}
