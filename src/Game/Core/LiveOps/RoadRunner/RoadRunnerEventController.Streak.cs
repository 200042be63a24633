using Core.AppQuit;
using Core.Gameplay;

namespace Core.LiveOps.RoadRunner;

/// <summary>The climb. The level counts the wins in a row, and sets them back when it is lost or given up.</summary>
public sealed partial class RoadRunnerEventController : IAppQuitGuard, IEventAtStake
{
    [Authored] IntVariable m_consecutiveWinCount = null!, m_currentStep = null!;

    public int ConsecutiveWins => m_consecutiveWinCount.Value;
    public int CurrentStep => m_currentStep.Value;
    public RoadRunnerProgress Progress => new(CurrentStep, ConsecutiveWins);

    string IAppQuitGuard.GuardKey => FeatureKey;
    EventWarningConfig.EventType IEventAtStake.WarningType => EventWarningConfig.EventType.RoadRunner;
    bool IEventAtStake.IsAtStake => IsClimbing && ConsecutiveWins > 0;

    bool IsClimbing => IsUnlocked && HasActiveEvent && Ladder.HasStep(CurrentStep);

    /// <summary>The win has been counted already.</summary>
    public void OnLevelWon(int completedLevel)
    {
        if (IsClimbing)
        {
            Unseen.Win = true;
            Unseen.CollectFrom ??= new RoadRunnerProgress(CurrentStep, ConsecutiveWins - 1);
            SendProgress(completedLevel);
        }

        if (IsFeatureEnabled) TryAdvanceStep();
    }

    public void DebugMakeCurrentStepClaimable()
    {
        if (HasEvent && Ladder.HasStep(CurrentStep)) ReachStep(winsAfter: ConsecutiveWins);
        else Log.Warning($"{LogTag} No step at the current index — nothing to make claimable.");
    }

    bool IAppQuitGuard.TryCaptureState(out string? payload)
    {
        payload = "";
        return IsFeatureEnabled && !string.IsNullOrEmpty(LevelController.SessionId) && ConsecutiveWins > 0;
    }

    void IAppQuitGuard.OnAbruptQuit(string payload, DateTime quitTimeUtc)
    {
        if (!IsFeatureEnabled || ConsecutiveWins == 0) return;
        m_consecutiveWinCount.Value = 0;
        GlobalSave.SaveToDisk();
    }

    void TryAdvanceStep()
    {
        if (!HasEvent || !Ladder.HasStep(CurrentStep) || ConsecutiveWins < Ladder.RequiredAt(CurrentStep)) return;
        Unseen.StepFrom ??= CurrentStep;
        Unseen.CompletedStep = CurrentStep;
        ReachStep(winsAfter: 0);
    }

    void ReachStep(int winsAfter)
    {
        int index = CurrentStep;
        bool isNew = !IsStepClaimable(index) && !IsStepClaimed(index);
        if (isNew) State.ClaimableSteps.Add(index);
        EnsureStepGrantId(index);
        SaveWith(new RoadRunnerProgress(index + 1, winsAfter));
        if (isNew) SendStepReached(index);
        RaiseChanged();
    }

    void SaveWith(RoadRunnerProgress progress)
    {
        using var step = GlobalSave.BeginStep();
        (m_currentStep.Value, m_consecutiveWinCount.Value) = progress;
        Save();
    }
}
