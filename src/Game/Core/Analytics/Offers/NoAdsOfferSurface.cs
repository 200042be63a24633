using Engine.Loop;

namespace Core.Analytics.Offers;

/// <summary>The offer to remove ads, which has one showing at a time.</summary>
public static class NoAdsOfferSurface
{
    static NoAdsOfferSurface() => FreshStart.Add(static () => CurrentInstanceId = null);

    public static string? CurrentInstanceId { get; set; }

    public static string EnsureInstanceId() => CurrentInstanceId ??= ShopOfferSurface.NewShowingId();
}
