using Core.Texts;
using Core.UI;

namespace Core.LiveOps.InviteFriends;

/// <summary>The invitations in the menu, with the number of steps that wait to be claimed.</summary>
public sealed class InviteFriendsMenuButton : LiveOpsMenuButton<InviteFriendsService>
{
    [Authored] string m_introPendingWarningLocKey = "invite_friends.intro_pending";

    /// <summary>Takes the tap while the introduction runs.</summary>
    public event Action? IntroTapped;

    /// <summary>The introduction shows the rules for at least this long.</summary>
    [Authored] public float TutorialInfoIntroSeconds { get; private set; } = 0.5f;

    protected override ScreenSlot Opens => Hub.InviteFriendsUI;

    protected override string Caption => "@invite_friends.invite_button";

    protected override int BadgeCount => Feature.UncollectedStepCount;

    protected override void OnTapped()
    {
        if (!Feature.NeedsIntro)
        {
            Hub.ShowInviteFriendsUI(true);
        }
        else if (IntroTapped != null)
        {
            IntroTapped();
        }
        else
        {
            Hub.ShowWarningText(Loc.Get(m_introPendingWarningLocKey));
            MenuFlows.Enqueue<InviteFriendsTutorialSequence>();
        }
    }
}
