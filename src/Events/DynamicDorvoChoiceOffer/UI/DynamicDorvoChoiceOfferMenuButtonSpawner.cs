using Engine.Content;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>Builds the button of the present skin.</summary>
public sealed class DynamicDorvoChoiceOfferMenuButtonSpawner : FeatureButtonSpawner
{
    protected override string FeatureKey => Skin?.OwnFeatureKey ?? "dynamic_dorvo_choice_offer_(no skin)";

    protected override TemplateReference? ButtonRef => Skin?.ButtonRef;

    static DynamicDorvoChoiceOfferVariant? Skin => Offer.CurrentVariant;

    static DynamicDorvoChoiceOfferService Offer => DynamicDorvoChoiceOfferService.Instance;

    /// <summary>Puts a new spawner in the button's place.</summary>
    public static void Respawn(DynamicDorvoChoiceOfferMenuButton button)
    {
        if (button.Owner.Parent == null) return;
        Assets.Load<SceneObject>("features/dynamic-dorvo-choice-offer/spawner").Clone(button.Owner.Parent).SiblingIndex =
            button.Owner.SiblingIndex;
        button.Owner.Destroy();
    }

    protected override bool WantsButton() => base.WantsButton() && Skin is { HasButton: true };

    protected override bool IsBundleReady() => Offer.IsCurrentSkinReady;

    protected override void OnSpawned(SceneObject instance)
    {
        if (!instance.TryGet(out DynamicDorvoChoiceOfferMenuButton? button))
        {
            Log.Error($"{Offer.Kind.LogTag} {instance.Name} has no {nameof(DynamicDorvoChoiceOfferMenuButton)} on its root.",
                instance);
            return;
        }

        button.SpawnedForVariantId = Offer.VariantId;
        Log.Message($"{Offer.Kind.LogTag} menu button spawned: skin '{Offer.VariantId}', prefab '{instance.Name}'.");
    }
}
