namespace Core.LiveOps;

/// <summary>
/// Opens an offer by itself. Only two do so on one visit to the menu, however many are due; the others wait for the next visit.
/// </summary>
public abstract class OfferAutoShowSequence<T> : AutoShowSequence<T> where T : Service<T>, ILiveOpsFeature
{
    protected sealed override bool MayOpen => OfferAutoShows.AreLeft;

    public sealed override string? FindRefusal() =>
        base.FindRefusal() ?? (MayOpen ? null : "enough offers have opened by themselves on this visit to the menu");

    protected sealed override void OnOpened() => OfferAutoShows.Count();
}
