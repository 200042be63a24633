using Core.Analytics.Offers;

namespace Core.LiveOps;

/// <summary>A feature that reports its rounds to analytics as offers.</summary>
public interface ILiveOpsOffer : ILiveOpsFeature
{
    /// <summary>Of the running round. Not to be asked in every frame.</summary>
    OfferContext AnalyticsContext { get; }

    long StartMs { get; }
}
