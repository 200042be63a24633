/*
 * Holds the slots through which the invitations' screens, results and menu button are reached, and
 * opens the main screen while telling the service where the player came from.
 */
using Core.LiveOps;
using Core.LiveOps.InviteFriends;
using Core.UI;

namespace Core;

/// <summary>The screens of the invitations.</summary>
public sealed partial class UIController
{
    public FeatureScreen InviteFriendsUI { get; } = new("features/invite-friends/Screen");

    public ScreenSlot InviteFriendsWelcomeUI { get; } = new("features/invite-friends/Welcome");

    public ResultsSlot InviteFriendsResults { get; } = new("features/invite-friends/Results", InviteFriendsService.Key)
    {
        AlwaysFliesToPlayButton = true,
    };

    public MenuButtonSlot<InviteFriendsMenuButton> InviteFriendsMenuButton { get; } = new("Invite Friends");

    public void ShowInviteFriendsUI(bool show, InviteFriendsOpenSource source = InviteFriendsOpenSource.MenuButton)
    {
        // Read before Show, so that a call for a screen already up isn't reported as another
        // opening.
        bool wasShown = InviteFriendsUI.IsShown;
        if (InviteFriendsUI.Show(show) && !wasShown) InviteFriendsService.Instance.NotifyScreenOpened(source);
    }
}
