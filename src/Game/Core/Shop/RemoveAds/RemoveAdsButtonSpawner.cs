using Core.LiveOps;

namespace Core.Shop;

/// <summary>
/// Gives the menu its button for removing ads, unless they are gone. It ships with the game and waits for no pack.
/// </summary>
public sealed class RemoveAdsButtonSpawner : LiveOpsMenuButtonSpawner
{
    protected override string FeatureKey => "remove_ads";

    protected override bool WantsButton() => !PurchaseFlowController.OwnsPermanentAdRemoval();

    protected override bool IsBundleReady() => true;
}
