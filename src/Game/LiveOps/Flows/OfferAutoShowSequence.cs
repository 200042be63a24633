namespace Core.LiveOps;

/// <summary>Opens an offer by itself.</summary>
public abstract class OfferAutoShowSequence<T> : AutoShowSequence<T>, IMenuLoopOffer where T : Service<T>, ILiveOpsFeature;
