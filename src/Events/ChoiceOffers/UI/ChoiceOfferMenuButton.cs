using Core.UI;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>A choice offer in the menu, while it runs. Also starts a reveal that came late, or waited for its pack.</summary>
public abstract class ChoiceOfferMenuButton<T, TState> : OfferMenuButton<T>
    where T : ChoiceOfferService<T, TState>
    where TState : ChoiceOfferState, new()
{
    public override void OnEnable()
    {
        base.OnEnable();
        Feature.Changed += OfferReveal;
        LiveOpsAssetService.Instance.EventReady += OnEventReady;
    }

    public override void OnDisable()
    {
        base.OnDisable();
        Feature.Changed -= OfferReveal;
        LiveOpsAssetService.Instance.EventReady -= OnEventReady;
    }

    protected override void OnTapped()
    {
        if (Feature.HasActiveEvent) base.OnTapped();
    }

    protected abstract void EnqueueReveal();

    void OnEventReady(string featureKey) => OfferReveal();

    /// <summary>An open screen leads on to the reveal itself.</summary>
    void OfferReveal()
    {
        if (UIController.Instance != null && Feature.HasPendingReveal && !Opens.IsShown) EnqueueReveal();
    }
}
