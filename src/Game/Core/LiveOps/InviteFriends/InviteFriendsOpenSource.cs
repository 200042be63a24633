namespace Core.LiveOps.InviteFriends;

/// <summary>What has opened the screen. The names are reported.</summary>
public enum InviteFriendsOpenSource
{
    MenuButton,
    Tutorial,
    PendingClaims,
}
