using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <inheritdoc/>
public sealed class DynamicDorvoChoiceOfferEndRewardSequence
    : ChoiceOfferEndRewardSequence<DynamicDorvoChoiceOfferService, DynamicDorvoChoiceOfferState>
{
    protected override ResultsSlot Results => Hub.DynamicDorvoChoiceOfferResults;

    protected override FeatureScreen Screen => Hub.DynamicDorvoChoiceOfferUI;

    /// <summary>Also in a skin that has been disabled since, or its offer would stay on record for ever.</summary>
    protected override bool IsPackReady =>
        Feature.CurrentVariant?.OwnFeatureKey is { } key && LiveOpsAssetService.IsReady(key) && !Feature.DebugSimulateSkinsMissing;
}
