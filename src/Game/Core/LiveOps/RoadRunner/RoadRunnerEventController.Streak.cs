/*
 * Counts wins in a row and turns them into steps of the ladder. A won level raises the count, then
 * is reported, noted for the menu's animations and checked against the current step's requirement,
 * in that order. Reaching a step makes its chest claimable, moves on to the next step and sets the
 * count to zero. A loss or an abrupt quit costs the count but not the steps.
 */
using Core.AppQuit;
using Core.Gameplay;

namespace Core.LiveOps.RoadRunner;

/// <summary>The climb. It counts the wins in a row from the level that opens the ladder.</summary>
public sealed partial class RoadRunnerEventController : IAppQuitGuard, IEventAtStake, ILevelListener
{
    [Authored] IntVariable m_consecutiveWinCount = null!, m_currentStep = null!;

    /// <summary>Null until the count was first read with the feature enabled.</summary>
    int? m_lastSeenWins;

    /// <summary>The wins that the menu button has yet to collect, or collected last.</summary>
    public int LastWinPoints { get; private set; }

    public int ConsecutiveWins => m_consecutiveWinCount.Value;
    public int CurrentStep => m_currentStep.Value;
    public RoadRunnerProgress Progress => new(CurrentStep, ConsecutiveWins);

    string IAppQuitGuard.GuardKey => FeatureKey;
    string IEventAtStake.WarningType => "RoadRunner";
    bool IEventAtStake.IsAtStake => IsClimbing && ConsecutiveWins > 0;

    bool IsClimbing => CanJoin && Ladder.HasStep(CurrentStep);

    void ILevelListener.OnLevelWon(LevelWin win)
    {
        if (IsUnlocked) m_consecutiveWinCount.Value++;
        OnLevelWon(win.Level);
    }

    void ILevelListener.OnLevelLost(FailCause cause)
    {
        if (IsFeatureEnabled) m_consecutiveWinCount.Value = 0;
    }

    /// <summary>The win has been counted already.</summary>
    public void OnLevelWon(int completedLevel)
    {
        if (!IsFeatureEnabled) return;
        if (IsClimbing) SendProgress(completedLevel);
        TrackWinsForAnimation();
        TryAdvanceStep();
    }

    public void DebugMakeCurrentStepClaimable()
    {
        if (HasEvent && Ladder.HasStep(CurrentStep)) ReachStep(winsAfter: ConsecutiveWins);
        else Log.Warning($"{LogTag} No step at the current index — nothing to make claimable.");
    }

    bool IAppQuitGuard.TryCaptureState(out string? payload)
    {
        payload = "";
        // Asks for a guard only while a level session is running and there are wins to lose.
        return IsFeatureEnabled && !string.IsNullOrEmpty(LevelController.SessionId) && ConsecutiveWins > 0;
    }

    void IAppQuitGuard.OnAbruptQuit(string payload, DateTime quitTimeUtc)
    {
        if (!IsFeatureEnabled || ConsecutiveWins == 0) return;
        m_consecutiveWinCount.Value = 0;
        GlobalSave.SaveToDisk();
    }

    /// <summary>Must see the count before a reached step sets it back.</summary>
    void TrackWinsForAnimation()
    {
        // The first reading has nothing to compare with, so it gives a gain of 0 and only sets the
        // baseline.
        int before = m_lastSeenWins ?? ConsecutiveWins, gain = ConsecutiveWins - before;
        m_lastSeenWins = ConsecutiveWins;
        if (gain <= 0) return;
        Unseen.Win = true;
        // No collection is waiting, so the points start afresh. Otherwise they add up from the
        // first uncollected win: from 1 to 3 wins within a step gives 2 points, collected from 1.
        if (Unseen.CollectFrom == null) LastWinPoints = 0;
        if (!IsClimbing) return;
        LastWinPoints += gain;
        Unseen.CollectFrom ??= new RoadRunnerProgress(CurrentStep, before);
    }

    void TryAdvanceStep()
    {
        if (!HasEvent || !Ladder.HasStep(CurrentStep) || ConsecutiveWins < Ladder.RequiredAt(CurrentStep)) return;
        // Keeps the earliest step not yet shown, while the completed step is overwritten. Reaching
        // steps 1 and 2 unseen leaves 1 and 2.
        Unseen.StepFrom ??= CurrentStep;
        Unseen.CompletedStep = CurrentStep;
        ReachStep(winsAfter: 0);
    }

    void ReachStep(int winsAfter)
    {
        int index = CurrentStep;
        // Decided before the step is added. A step already claimable or claimed is neither listed
        // nor reported again, but the climb still moves on.
        bool isNew = !IsStepClaimable(index) && !IsStepClaimed(index);
        if (isNew) State.ClaimableSteps.Add(index);
        EnsureStepGrantId(index);
        SaveWith(new RoadRunnerProgress(index + 1, winsAfter));
        if (isNew) SendStepReached(index);
        RaiseChanged();
    }

    void SaveWith(RoadRunnerProgress progress)
    {
        // Puts both values and the state into one step of the save, so that the new step isn't
        // stored with the old count.
        using var step = GlobalSave.BeginStep();
        (m_currentStep.Value, m_consecutiveWinCount.Value) = progress;
        // Without this, the first win after a reset from 3 would compare 1 with 3 and show no
        // gain.
        m_lastSeenWins = progress.Wins;
        Save();
    }
}
