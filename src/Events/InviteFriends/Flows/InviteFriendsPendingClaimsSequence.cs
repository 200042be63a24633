using Core.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>Opens the screen when friends have brought the player to a new step; once per step in each run of the game.</summary>
public sealed class InviteFriendsPendingClaimsSequence : FeatureSequence<InviteFriendsService>
{
    public override IReadOnlyList<ScreenSlot> Opens => [Hub.InviteFriendsUI];

    protected override bool IsDue() =>
        Feature.IsUnlocked && Feature.HasPendingClaim && !Feature.NeedsIntro
        && Feature.AutoOpenShownForReachedSteps < Feature.ReachedSteps && !Hub.InviteFriendsUI.IsShown;

    protected override Promise RunAsync()
    {
        Feature.AutoOpenShownForReachedSteps = Feature.ReachedSteps;
        Hub.ShowInviteFriendsUI(true, InviteFriendsOpenSource.PendingClaims);
        return WaitWhileShownAsync(Hub.InviteFriendsUI);
    }
}
