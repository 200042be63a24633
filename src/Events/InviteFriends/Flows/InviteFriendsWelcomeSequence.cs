using Core.UI;
using DorvoBrumo.Referrals;

namespace Core.LiveOps.InviteFriends;

/// <summary>Greets a player who came through an invitation, whether or not the ladder is open to them.</summary>
public sealed class InviteFriendsWelcomeSequence : BlockSequence, IMenuLoopUncounted
{
    public override string Name => "InviteFriends_Welcome";

    public override IReadOnlyList<ScreenSlot> Opens => [UIController.Instance!.InviteFriendsWelcomeUI];

    public override bool WillExecuteBlockAction() => true;

    public override bool CanExecuteSequence() =>
        ReferralService.Instance.ReferrerProfile != null && !InviteFriendsWelcomeState.HasBeenShown
        && UIController.Instance is var hub && hub != null && hub.MainUI.IsActive
        && !hub.InviteFriendsWelcomeUI.IsShown && !hub.InviteFriendsUI.IsShown;

    public override async Promise ExecuteSequenceAsync()
    {
        using var unblocked = UIInputBlocker.Instance.SaveAndReset();
        var popup = UIController.Instance != null ? UIController.Instance.InviteFriendsWelcomeUI.Get<Popup>() : null;
        if (popup != null) await popup.ShowAsync();
    }
}
