/*
 * Gives UIController the slots of the invitation screen, the welcome popup and the results, each
 * with its asset path, and one method to show or hide the main screen that also reports its
 * opening to the service.
 */
using Core.LiveOps;
using Core.LiveOps.InviteFriends;
using Core.UI;

namespace Core;

/// <summary>The screens of the invitations.</summary>
public static class InviteFriendsScreens
{
    extension(UIController hub)
    {
        public FeatureScreen InviteFriendsUI => hub.Slot(static _ => new FeatureScreen("features/invite-friends/Screen"));

        public ScreenSlot InviteFriendsWelcomeUI => hub.Slot(static _ => new ScreenSlot("features/invite-friends/Welcome"));

        public ResultsSlot InviteFriendsResults => hub.Slot(
            static _ => new ResultsSlot("features/invite-friends/Results", InviteFriendsService.Key)
            {
                AlwaysFliesToPlayButton = true,
            });

        public void ShowInviteFriendsUI(bool show, InviteFriendsOpenSource source = InviteFriendsOpenSource.MenuButton)
        {
            // Read before Show, so that showing a screen that is already up isn't reported as
            // another opening.
            bool wasShown = hub.InviteFriendsUI.IsShown;
            if (hub.InviteFriendsUI.Show(show) && !wasShown) InviteFriendsService.Instance.NotifyScreenOpened(source);
        }
    }
}
