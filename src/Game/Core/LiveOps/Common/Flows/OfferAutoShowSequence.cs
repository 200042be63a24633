namespace Core.LiveOps;

/// <summary>
/// Opens an offer by itself. Only two do so on one visit to the menu, however many are due; the others wait for the next visit.
/// </summary>
public abstract class OfferAutoShowSequence<T> : AutoShowSequence<T> where T : Service<T>, ILiveOpsFeature
{
    protected sealed override bool MayOpen => OfferAutoShows.AreLeft;

    protected sealed override void OnOpened() => OfferAutoShows.Count();
}
