namespace Core.LiveOps.InviteFriends;

/// <summary>Also hands the button to the hub, where the introduction finds it.</summary>
public sealed class InviteFriendsMenuButtonSpawner : FeatureButtonSpawner<InviteFriendsService>
{
    protected override void OnSpawned(SceneObject instance) =>
        UIController.Instance!.InviteFriendsMenuButton.Attach(instance.Get<InviteFriendsMenuButton>());
}
