/*
 * Greets an invited player with the inviter's name and picture and the level to reach, then leads
 * on to the play popup. OnOpen fills it from the referral service and the invitation config, and
 * falls back to defaults where the profile is missing.
 */
using Core.Texts;
using Core.UI;
using DorvoBrumo.Referrals;
using Engine.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>Tells an invited player who invited them, and which level makes them count.</summary>
public sealed class InviteFriendsWelcomePopup : Popup
{
    [Authored] Text m_nameText = null!, m_infoText = null!;
    [Authored] AvatarView m_avatar = null!;

    [Callable]
    public void OnPlayClicked()
    {
        Close();
        UIController.Instance!.ShowPlayPopup(true);
    }

    protected override void OnOpen()
    {
        // Marked on opening, so the greeting counts as shown even if the player leaves without
        // tapping play.
        InviteFriendsWelcomeState.MarkShown();
        var referrals = ReferralService.Instance;
        var inviter = referrals.ReferrerProfile;
        string name =
            string.IsNullOrWhiteSpace(inviter?.Username) ? Loc.Get("invite_friends.welcome_friend") : inviter.Username.Trim();
        int levels = InviteFriendsConfig.ShownConditionLevel;

        m_nameText.Value = name;
        m_infoText.Value =
            Loc.Get("invite_friends.welcome_info", ("n", ReferralService.TargetLevel(referrals.Attribution, levels)),
                ("name", name));
        // A missing or non-numeric picture gives icon 0, and negative numbers are raised to 0.
        int icon = int.TryParse(inviter?.ProfilePicture?.Value, out int index) ? index : 0;
        m_avatar.ShowWrapped(Math.Max(0, icon), Math.Max(0, inviter?.ProfilePicture?.FrameId ?? 0));
        TalvenAnalytics.SendEvent(new InviteFriendsWelcomeOpenAnalyticsEvent(inviter, levels));
    }
}
