/*
 * Runs the popup from opening to closing, and shares the link in between. OnOpen resets the state
 * of this showing and places the bar, Refresh starts the progress walk, and OnClosed claims the
 * pending steps and queues their reveal. That last part depends on OnCloseButtonClicked, which
 * marks the closing as the player's before it calls Close. Both share buttons go through Share and
 * are switched by RefreshShareControls.
 */
using Core.Texts;
using DorvoBrumo.Referrals;
using DorvoBrumo.Referrals.Analytics;
using Engine.Loop;
using Engine.UI.Widgets;

namespace Core.LiveOps.InviteFriends;

/// <summary>Shares the player's link and shows the present step. Reached steps are paid when the player closes it.</summary>
public sealed partial class InviteFriendsScreen : LiveOpsPopup<InviteFriendsService>
{
    const string ShareChannel = "invite_friends_popup", UserIconShareChannel = "invite_friends_popup_icon";

    [Authored] Button m_closeButton = null!, m_inviteButton = null!;
    [Authored] InviteFriendsProgressWidget m_progressWidget = null!;

    /// <summary>
    /// m_sharing isn't reset on opening, because a share can outlast the popup and still blocks a
    /// second one.
    /// </summary>
    bool m_sharing, m_sharedThisOpen, m_ladderFinished, m_claimsWhenClosed;
    double m_openedAt;

    public override void OnCreate() => m_progressWidget.UserIconClicked += () => Share(UserIconShareChannel);

    [Callable]
    public void OnInviteButtonClicked() => Share(ShareChannel);

    [Callable]
    public void OnCloseButtonClicked()
    {
        // The progress walk also comes through here after the last step. A popup closed in another
        // way claims nothing and queues no reveal.
        m_claimsWhenClosed = true;
        Close();
    }

    protected override void OnOpen()
    {
        (m_openedAt, m_sharedThisOpen, m_claimsWhenClosed) = (Time.UnscaledNow, false, false);
        ReferralService.Instance.InviteShared += OnInviteShared;
        ShowInfo(false, tutorial: false);
        SetLadderFinished(Feature.IsLadderComplete);
        // Refresh starts from the walk's counters and the bar's Displayed, so both have to be set
        // before it runs.
        BeginWalk();
        base.OnOpen();
    }

    protected override void Refresh()
    {
        RefreshTexts();
        // A running sync reads the progress again each round, so a second one would only compete
        // for the bar.
        if (!m_syncing) RunGuarded(SyncProgressAsync);
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        ReferralService.Instance.InviteShared -= OnInviteShared;
        // Ends the popup's own count, which WalkTo has kept up to date, before the steps are
        // really claimed.
        Feature.PopupCollectedSteps = -1;
        if (!m_claimsWhenClosed) return;
        Feature.ClaimPendingStepsForReveal();
        Feature.NotifyScreenClosed(Time.UnscaledNow - m_openedAt, m_sharedThisOpen);
        MenuFlows.Enqueue<InviteFriendsEndRewardSequence>(isForced: true);
    }

    /// <summary>A desktop shares by copying to the clipboard, which needs a visible confirmation.</summary>
    static void OnInviteShared() => Hub.ShowWarningText(Loc.Get("invite_friends.link_copied"), extraHoldSeconds: 1);

    void SetLadderFinished(bool finished)
    {
        // Set by the walk as soon as it presents the last step, while the service still has it
        // unclaimed.
        m_ladderFinished = finished;
        RefreshShareControls();
    }

    void RefreshShareControls()
    {
        m_inviteButton.Interactable = !m_ladderFinished && !m_sharing;
        m_progressWidget.SetUserIconInteractable(m_inviteButton.Interactable);
    }

    void Share(string channel)
    {
        if (m_ladderFinished || m_sharing) return;
        // Counts the attempt; a share that fails later still leaves it set.
        m_sharedThisOpen = true;
        ShareAsync(channel).Forget();
    }

    async Promise ShareAsync(string channel)
    {
        m_sharing = true;
        RefreshShareControls();
        try
        {
            await ReferralService.Instance.ShareInviteLinkAsync(
                channel, static link => Loc.Get("invite_friends.share_message", ("link", link)),
                Loc.Get("invite_friends.share_title"), Feature.TotalInvites, Feature.ClaimedSteps);
        }
        catch (Exception exception)
        {
            Log.Warning("[InviteFriendsScreen] Share failed: " + exception.Message);
            // The share may end after the UI has gone, and then there is nowhere to show the
            // warning.
            if (UIController.Instance != null) Hub.ShowWarningText(Loc.Get("invite_friends.share_failed"));
            TalvenAnalytics.SendEvent(new InviteFriendShareFailedAnalyticsEvent(channel, exception));
        }
        finally
        {
            m_sharing = false;
            // The flag is cleared in any case, but the buttons can be touched only while the
            // screen exists.
            if (!IsDestroyed) RefreshShareControls();
        }
    }
}
