namespace Core.LiveOps.TroubleTrap;

/// <summary>Spawns the crossing's button.</summary>
public sealed class TroubleTrapMenuButtonSpawner : FeatureButtonSpawner<TroubleTrapEventController>
{
    protected override bool WantsButton() => TroubleTrapEventButton.IsWanted(Feature);

    protected override void OnSpawned(SceneObject instance) => Feature.AttachEventButton(instance);
}
