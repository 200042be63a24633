namespace Core.LiveOps;

/// <summary>
/// Spawns a feature's button once the feature is unlocked, or is the next to unlock. Until then it ticks the feature in the
/// button's place, so that one which is switched on in the open menu gets its button at once.
/// </summary>
public class FeatureButtonSpawner : LiveOpsMenuButtonSpawner
{
    /// <summary>The feature's key, such as "dart_night".</summary>
    [Authored] string m_feature = "";

    protected override string FeatureKey => Feature.FeatureKey;

    ILiveOpsFeature Feature { get; set; } = null!;

    public override void OnCreate()
    {
        base.OnCreate();
        if (Service.Services.OfType<ILiveOpsFeature>().FirstOrDefault(each => each.FeatureKey == m_feature) is { } feature)
            Feature = feature;
        else GiveUp($"no service has the feature key \"{m_feature}\" — its menu button will never exist.");
    }

    public override void OnUpdate() => Feature.Tick();

    protected override bool WantsButton() => Feature.IsUnlocked || LiveOpsUnlockQueue.IsNextToUnlock(Feature);

    protected override void SubscribeTriggers() => Feature.Changed += OnTriggered;

    protected override void UnsubscribeTriggers() => Feature.Changed -= OnTriggered;
}
