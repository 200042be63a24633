using Core.LiveOps;
using DorvoBrumo.Ads;

namespace Core.Shop;

/// <summary>
/// Gives the menu its button for removing ads, once it is known that there are any. It ships with the game and waits for no pack.
/// </summary>
public sealed class RemoveAdsButtonSpawner : LiveOpsMenuButtonSpawner
{
    protected override string FeatureKey => "remove_ads";

    protected override bool WantsButton() => AppLovinMaxService.Instance.CanSellAdRemoval;

    protected override bool IsBundleReady() => true;

    protected override void SubscribeTriggers() => AppLovinMaxService.Instance.ScriptsInitialized += OnTriggered;

    protected override void UnsubscribeTriggers() => AppLovinMaxService.Instance.ScriptsInitialized -= OnTriggered;
}
