namespace Core.LiveOps;

/// <summary>Opens an offer by itself. Events go first, and a second offer never takes the last place of a visit to the menu.</summary>
public abstract class OfferAutoShowSequence<T> : AutoShowSequence<T> where T : Service<T>, ILiveOpsFeature
{
    protected sealed override int Enough => AutoShows.HasOffer ? AutoShows.Enough - 1 : AutoShows.Enough;

    protected sealed override void OnOpened() => AutoShows.AddOffer();
}
