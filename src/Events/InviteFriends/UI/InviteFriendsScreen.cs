/*
 * Runs the invitation popup: sharing the link, the rules panel with its tutorial demo, and a walk
 * of the progress bar through the steps reached. OnOpen puts the bar where it was last seen, and
 * Refresh starts SyncProgressAsync, which fills the bar and presents one reached step per round.
 * The walk keeps its own counters, because the service claims the steps in OnClosed, after the
 * animations. Async work remembers the value of Showing and stops touching the screen once that
 * showing is over.
 */
using System.Numerics;
using Core.Texts;
using DorvoBrumo.Referrals;
using DorvoBrumo.Referrals.Analytics;
using Engine.Loop;
using Engine.UI;
using Engine.UI.Widgets;

namespace Core.LiveOps.InviteFriends;

/// <summary>Shares the player's link and shows the present step. Reached steps are paid when the player closes it.</summary>
public sealed class InviteFriendsScreen : LiveOpsPopup<InviteFriendsService>
{
    const string ShareChannel = "invite_friends_popup", UserIconShareChannel = "invite_friends_popup_icon";

    [Authored] Button m_closeButton = null!, m_inviteButton = null!;
    [Authored] InviteFriendsProgressWidget m_progressWidget = null!;
    [Authored] SceneObject m_infoView = null!, m_infoPanel = null!, m_tutorialCharacter = null!, m_tutorialMessageBox = null!;
    [Authored] Image m_infoOverlay = null!;
    [Authored] Text m_infoLevelText = null!, m_infoConditionText = null!;
    [Authored] float m_infoOpenFromScale, m_infoOpenDuration = 0.22f, m_tutorialDimAlpha = 0.65f;
    [Authored] float m_tutorialMessageBoxDelay = 0.35f, m_tutorialMessageBoxDuration = 0.3f, m_tutorialInviteDelay = 0.6f;
    [Authored] JTEase m_infoOpenEase = JTEase.OutBack, m_tutorialMessageBoxEase = JTEase.OutBack;
    [Authored] float m_syncStartDelay = 0.4f, m_stepResetDelay, m_ladderCompleteCloseDelay = 0.1f;

    /// <summary>
    /// m_claimsWhenClosed is set by OnCloseButtonClicked, and a close by another route claims
    /// nothing. m_syncing keeps a second walk from starting beside the first.
    /// </summary>
    bool m_sharing, m_sharedThisOpen, m_ladderFinished, m_claimsWhenClosed, m_syncing;
    double m_openedAt;
    TweenHandle m_infoOpenTween, m_tutorialMessageBoxTween;

    /// <summary>The counters of the step that the bar shows. They run ahead of the service's, which claims at the close.</summary>
    int m_walkClaimed, m_walkConsumed;

    public event Action? InfoTapped;

    [Authored] public Canvas InfoHighlightCanvas { get; private set; } = null!;

    /// <summary>The next tap on the info button starts the demo.</summary>
    public bool TutorialInfoTapArmed { get; set; }

    public bool TutorialDemoRunning { get; private set; }

    public bool IsInfoShown => m_infoView.IsActive;

    /// <summary>
    /// The step at the walk's counters, read afresh from the service at each use, so new invites
    /// show up in the middle of a walk.
    /// </summary>
    InviteFriendsService.StepView WalkStep => Feature.GetStepView(m_walkClaimed, m_walkConsumed);

    /// <summary>
    /// True while the service counts more reached steps than the walk has presented.
    /// </summary>
    bool HasStepToPresent => Feature.ReachedSteps > m_walkClaimed;

    public override void OnCreate() => m_progressWidget.UserIconClicked += () => Share(UserIconShareChannel);

    [Callable]
    public void OnInviteButtonClicked() => Share(ShareChannel);

    [Callable]
    public void OnCloseButtonClicked()
    {
        m_claimsWhenClosed = true;
        Close();
    }

    [Callable]
    public void OnInfoButtonClicked()
    {
        bool tutorial = TutorialInfoTapArmed;
        // Cleared before anything else happens, so one arming gives one demo.
        TutorialInfoTapArmed = false;
        ShowInfo(true, tutorial);
        // Must follow ShowInfo, which kills the message box tween that the demo starts.
        if (tutorial) RunGuarded(PlayTutorialInfoDemoAsync);
        Listeners.Notify(InfoTapped);
    }

    [Callable]
    public void OnInfoCloseClicked() => ShowInfo(false, tutorial: false);

    protected override void OnOpen()
    {
        (m_openedAt, m_sharedThisOpen, m_claimsWhenClosed) = (Time.UnscaledNow, false, false);
        ReferralService.Instance.InviteShared += OnInviteShared;
        ShowInfo(false, tutorial: false);
        SetLadderFinished(Feature.IsLadderComplete);
        BeginWalk();
        base.OnOpen();
    }

    protected override void Refresh()
    {
        RefreshTexts();
        // A running walk needs no restart, as its loop reads the progress again each round.
        if (!m_syncing) RunGuarded(SyncProgressAsync);
    }

    protected override void OnClosed()
    {
        base.OnClosed();
        ReferralService.Instance.InviteShared -= OnInviteShared;
        // Ends the override that WalkTo sets, before the claim below.
        Feature.PopupCollectedSteps = -1;
        if (!m_claimsWhenClosed) return;
        Feature.ClaimPendingStepsForReveal();
        // The share flag records that a share was begun, even if it then failed.
        Feature.NotifyScreenClosed(Time.UnscaledNow - m_openedAt, m_sharedThisOpen);
        MenuFlows.Enqueue<InviteFriendsEndRewardSequence>(isForced: true);
    }

    /// <summary>A desktop shares by copying to the clipboard, which needs a visible confirmation.</summary>
    static void OnInviteShared() => Hub.ShowWarningText(Loc.Get("invite_friends.link_copied"));

    void SetLadderFinished(bool finished)
    {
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
        // Both the invite button and the user icon come through here, so one share runs at a time
        // and none after the ladder is finished.
        if (m_ladderFinished || m_sharing) return;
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
            if (UIController.Instance != null) Hub.ShowWarningText(Loc.Get("invite_friends.share_failed"));
            TalvenAnalytics.SendEvent(new InviteFriendShareFailedAnalyticsEvent(channel, exception));
        }
        finally
        {
            m_sharing = false;
            // The screen may have been destroyed while the share was pending, and then its buttons
            // must be left alone.
            if (!IsDestroyed) RefreshShareControls();
        }
    }

    void RefreshTexts()
    {
        int levels = InviteFriendsConfig.ShownConditionLevel;
        m_infoLevelText.Value = $"{levels}";
        m_infoConditionText.Value = Loc.Get("invite_friends.info_3", ("n", levels));
    }

    /// <summary>
    /// Both tweens are killed first, so that an earlier opening can't go on scaling the panel or
    /// message box. The overlay is dimmed in the tutorial and clear otherwise.
    /// </summary>
    void ShowInfo(bool show, bool tutorial)
    {
        m_infoOpenTween.Kill();
        m_tutorialMessageBoxTween.Kill();
        if (!show) PastLook.Keep(m_infoView);
        m_tutorialCharacter.SetActive(tutorial);
        m_infoView.SetActive(show);
        if (!show) return;
        m_infoOverlay.SetAlpha(tutorial ? m_tutorialDimAlpha : 0);
        m_infoPanel.LocalScale = new Vector3(m_infoOpenFromScale);
        m_infoOpenTween = m_infoPanel.JTScale(Vector3.One, m_infoOpenDuration, m_infoOpenEase);
    }

    /// <summary>The invitation is given even if the rules are closed meanwhile.</summary>
    async Promise PlayTutorialInfoDemoAsync()
    {
        TutorialDemoRunning = true;
        try
        {
            m_tutorialMessageBox.LocalScale = Vector3.Zero;
            m_tutorialMessageBoxTween = m_tutorialMessageBox
                .JTScale(Vector3.One, m_tutorialMessageBoxDuration, m_tutorialMessageBoxEase).SetDelay(m_tutorialMessageBoxDelay);
            // With the default values this is 0.35 + 0.3 + 0.6 = 1.25 seconds. Closing the rules
            // stops the tween but not this wait.
            await Promise.Wait(m_tutorialMessageBoxDelay + m_tutorialMessageBoxDuration + m_tutorialInviteDelay);
            if (!Feature.GrantTutorialInvite())
                Log.Message("[InviteFriendsScreen] Tutorial invite already granted; the bar stays on the live progress.");
            while (IsOpen && m_syncing) await Promise.NextFrame();
        }
        finally { TutorialDemoRunning = false; }
    }

    /// <summary>The bar opens where the player last saw it.</summary>
    void BeginWalk()
    {
        (m_syncing, m_closeButton.Interactable) = (false, true);
        WalkTo(Feature.ClaimedSteps, Feature.ConsumedInvites);
        var step = WalkStep;
        // The remembered progress is capped by the real one. With 2 remembered and 5 reached the
        // bar opens at 2, and the walk then fills it to 5.
        m_progressWidget.SetStep(step, Math.Min(Feature.GetShownProgress(step.Index), step.Progress), step.Complete);
    }

    /// <summary>
    /// PopupCollectedSteps follows the walk, so the service knows how many steps this popup has
    /// already presented.
    /// </summary>
    void WalkTo(int claimed, int consumed) =>
        (m_walkClaimed, m_walkConsumed, Feature.PopupCollectedSteps) = (claimed, consumed, claimed);

    async Promise SyncProgressAsync()
    {
        // If the service has claimed past the walk, the walk jumps forward rather than presenting
        // those steps again.
        if (Feature.ClaimedSteps > m_walkClaimed) WalkTo(Feature.ClaimedSteps, Feature.ConsumedInvites);
        if (WalkStep.Progress <= m_progressWidget.Displayed && !HasStepToPresent) return;

        int showing = Showing;
        m_syncing = true;
        try
        {
            // The start delay applies to the first round. With two steps reached, two rounds fill
            // and present them, a third fills what remains for the next step, and the walk ends
            // when nothing is left.
            for (float delay = m_syncStartDelay; IsStillShowing(showing); delay = 0)
            {
                var step = WalkStep;
                bool isReached = HasStepToPresent;
                // The player can't close in the middle of a claim; the finally block unlocks the
                // button.
                if (isReached) m_closeButton.Interactable = false;
                else if (step.Progress <= m_progressWidget.Displayed) return;
                await FillAsync(step, delay, showing);
                if (isReached && IsStillShowing(showing)) await PresentClaimAsync(step, showing);
            }
        }
        finally
        {
            // After a close the flags belong to the next showing, which BeginWalk has set up, so
            // an old walk must not change them.
            if (IsStillShowing(showing)) (m_syncing, m_closeButton.Interactable) = (false, true);
        }
    }

    async Promise FillAsync(InviteFriendsService.StepView step, float delay, int showing)
    {
        if (step.Progress <= m_progressWidget.Displayed) return;
        if (delay > 0) await Promise.Wait(delay);
        if (!IsStillShowing(showing)) return;

        // A new document may have changed the step under the bar.
        if (m_progressWidget.Target != step.Target) m_progressWidget.SetStep(step, m_progressWidget.Displayed, complete: false);
        await m_progressWidget.AnimateToAsync(step.Progress);
        // Stored after the fill, so closing halfway lets the next opening play it again.
        if (IsStillShowing(showing)) Feature.SetShownProgress(step.Index, m_progressWidget.Displayed);
    }

    async Promise PresentClaimAsync(InviteFriendsService.StepView step, int showing)
    {
        // Looks one step ahead: if the view after this step is complete, this was the last. A step
        // of 3 with 5 consumed looks at 8.
        bool isLast = Feature.GetStepView(m_walkClaimed + 1, m_walkConsumed + step.Target).Complete;
        if (isLast) SetLadderFinished(true);
        // The last claim waits for its copies because the screen then closes itself, and disabling
        // the widget would take them back in flight.
        await m_progressWidget.PlayClaimAsync(waitForCopies: isLast);
        if (m_stepResetDelay > 0) await Promise.Wait(m_stepResetDelay);
        if (!IsStillShowing(showing)) return;

        WalkTo(m_walkClaimed + 1, m_walkConsumed + step.Target);
        var next = WalkStep;
        // There is no next prize to grow at the end of the ladder, so the bar is simply set full.
        if (next.Complete) m_progressWidget.SetStep(next, next.Target, complete: false);
        else await m_progressWidget.PlayStepAdvanceAsync(next);
        if (!IsStillShowing(showing)) return;
        Feature.SetShownProgress(next.Index, m_progressWidget.Displayed);
        if (!next.Complete) return;

        await Promise.Wait(m_ladderCompleteCloseDelay);
        // Closes the way the button does, so that the claim in OnClosed runs.
        if (IsStillShowing(showing)) OnCloseButtonClicked();
    }
}
