using Core.LiveOps.ChoiceOffers;
using Core.UI;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The button of one skin. When another skin's turn comes, it gives way to a new spawner.</summary>
public sealed class DynamicDorvoChoiceOfferMenuButton
    : ChoiceOfferMenuButton<DynamicDorvoChoiceOfferService, DynamicDorvoChoiceOfferState>
{
    public string? SpawnedForVariantId { get; set; }

    protected override ScreenSlot Opens => Hub.DynamicDorvoChoiceOfferUI;

    protected override bool IsPackReady => Feature.IsCurrentSkinReady;

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (SpawnedForVariantId != null
            && !DynamicDorvoChoiceOfferVariant.IdsEqual(SpawnedForVariantId, Feature.VariantId))
            DynamicDorvoChoiceOfferMenuButtonSpawner.Respawn(this);
    }

    protected override void OnTapped()
    {
        if (Feature.CheckCurrentSkinReadyOrWarn()) base.OnTapped();
    }

    protected override void EnqueueReveal() => MenuFlows.Enqueue<DynamicDorvoChoiceOfferEndRewardSequence>();
}
