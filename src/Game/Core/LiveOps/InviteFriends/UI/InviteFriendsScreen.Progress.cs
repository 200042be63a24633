/*
 * Plays the player's progress on the bar, step by step, without claiming anything from the
 * service. BeginWalk sets the counters and the bar on opening, and SyncProgressAsync then loops:
 * it fills the bar, presents a reached step and moves the counters on. Each round reads the
 * service again, so invitations that arrive during an animation are picked up. After each wait the
 * showing is checked, because the popup may have been closed or reopened meanwhile.
 */
namespace Core.LiveOps.InviteFriends;

/// <summary>The bar walks through the reached steps with counters of its own, as the service will when it claims them.</summary>
public sealed partial class InviteFriendsScreen
{
    [Authored] float m_syncStartDelay = 0.4f, m_stepResetDelay, m_ladderCompleteCloseDelay = 0.1f;

    int m_walkClaimed, m_walkConsumed;
    bool m_syncing;

    InviteFriendsService.StepView WalkStep => Feature.GetStepView(m_walkClaimed, m_walkConsumed);

    bool HasStepToPresent => Feature.ReachedSteps > m_walkClaimed;

    /// <summary>The bar opens where the player last saw it.</summary>
    void BeginWalk()
    {
        (m_syncing, m_closeButton.Interactable) = (false, true);
        WalkTo(Feature.ClaimedSteps, Feature.ConsumedInvites);
        var step = WalkStep;
        // Capped by the real progress, so the bar doesn't open ahead of it.
        m_progressWidget.SetStep(step, Math.Min(Feature.GetShownProgress(step.Index), step.Progress), step.Complete);
    }

    void WalkTo(int claimed, int consumed) =>
        (m_walkClaimed, m_walkConsumed, Feature.PopupCollectedSteps) = (claimed, consumed, claimed);

    async Promise SyncProgressAsync()
    {
        // The service may have claimed steps outside this walk; those are skipped, not presented.
        if (Feature.ClaimedSteps > m_walkClaimed) WalkTo(Feature.ClaimedSteps, Feature.ConsumedInvites);
        if (WalkStep.Progress <= m_progressWidget.Displayed && !HasStepToPresent) return;

        int showing = Showing;
        m_syncing = true;
        try
        {
            // The start delay applies to the first round; later rounds follow on directly.
            for (float delay = m_syncStartDelay; IsStillShowing(showing); delay = 0)
            {
                var step = WalkStep;
                bool isReached = HasStepToPresent;
                // Locked while a claim plays, and unlocked once the loop has nothing more to show.
                if (isReached) m_closeButton.Interactable = false;
                else if (step.Progress <= m_progressWidget.Displayed) return;
                await FillAsync(step, delay, showing);
                if (isReached && IsStillShowing(showing)) await PresentClaimAsync(step, showing);
            }
        }
        finally
        {
            // If the popup was reopened, these fields belong to the new showing and must be left
            // alone.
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
        // Stored after the fill, so one that was interrupted plays again at the next opening.
        if (IsStillShowing(showing)) Feature.SetShownProgress(step.Index, m_progressWidget.Displayed);
    }

    async Promise PresentClaimAsync(InviteFriendsService.StepView step, int showing)
    {
        // Looks one step ahead: from 2 claimed and 6 consumed, a target of 5 leads to 3 and 11. If
        // that view is complete, this is the last step.
        bool isLast = Feature.GetStepView(m_walkClaimed + 1, m_walkConsumed + step.Target).Complete;
        if (isLast) SetLadderFinished(true);
        // The popup closes itself after the last step, and disabling the widget would take back
        // copies still in flight.
        await m_progressWidget.PlayClaimAsync(waitForCopies: isLast);
        if (m_stepResetDelay > 0) await Promise.Wait(m_stepResetDelay);
        if (!IsStillShowing(showing)) return;

        WalkTo(m_walkClaimed + 1, m_walkConsumed + step.Target);
        var next = WalkStep;
        // No step is left to grow in, so the bar is simply shown full.
        if (next.Complete) m_progressWidget.SetStep(next, next.Target, complete: false);
        else await m_progressWidget.PlayStepAdvanceAsync(next);
        if (!IsStillShowing(showing)) return;
        Feature.SetShownProgress(next.Index, m_progressWidget.Displayed);
        if (!next.Complete) return;

        await Promise.Wait(m_ladderCompleteCloseDelay);
        if (IsStillShowing(showing)) OnCloseButtonClicked();
    }
}
