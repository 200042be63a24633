namespace Core.LiveOps;

/// <summary>Spawns a feature's button once the feature is unlocked, or is the next to unlock.</summary>
public abstract class FeatureButtonSpawner<T> : LiveOpsMenuButtonSpawner where T : Service<T>, ILiveOpsFeature
{
    protected static T Feature => Service<T>.Instance;

    protected override string FeatureKey => Feature.FeatureKey;

    protected override bool WantsButton() => Feature.IsUnlocked || LiveOpsUnlockQueue.IsNextToUnlock(Feature);

    protected override void SubscribeTriggers() => Feature.Changed += OnTriggered;

    protected override void UnsubscribeTriggers() => Feature.Changed -= OnTriggered;
}
