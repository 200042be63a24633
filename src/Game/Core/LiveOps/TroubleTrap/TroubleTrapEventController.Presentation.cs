namespace Core.LiveOps.TroubleTrap;

/// <summary>What the player has yet to be shown, and what has been seen.</summary>
public sealed partial class TroubleTrapEventController
{
    /// <summary>An outcome waits to be shown or paid.</summary>
    public bool NeedsResolve => IsResolved && !(IsWon ? State.RewardClaimed : State.ResolveSeen);
    public bool NeedsTimeoutResolve => NeedsResolve && Outcome == RunOutcome.TimedOut;
    public bool NeedsProgressChoreo => IsRunAtStake && LastAnimatedProgress < CurrentProgress;
    public override bool NeedsLevelResolve => NeedsProgressChoreo || (NeedsResolve && Outcome != RunOutcome.TimedOut);
    public bool NeedsStartIntro => CanJoin && StartPopupCooldownRemainingMs == 0 && !IsStartSeen;
    public int LastAnimatedProgress => State.LastAnimatedProgress;

    /// <summary>No new window starts while an outcome is on the screen.</summary>
    public bool IsPresentingOutcome =>
        IsOutcomeFlowRunning || (UIController.Instance != null && UIController.Instance.TroubleTrapUI.IsShown);

    public SceneObject? EventButton { get; private set; }

    public bool StartAnimationPlayed
    {
        get => State.StartAnimationPlayed;
        set
        {
            if (State.StartAnimationPlayed == value) return;
            State.StartAnimationPlayed = value;
            Save();
        }
    }

    internal bool IsOutcomeFlowRunning { get; set; }

    bool IsStartSeen => Foundation.Config.Get(StartSeenKey, "") == EventId;

    public void AcknowledgeStart()
    {
        if (!HasEvent || IsStartSeen) return;
        Foundation.Config.Set(StartSeenKey, EventId, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
        RaiseChanged();
    }

    public void SuppressStartPopup()
    {
        State.StartPopupCooldownEndMs = NowMs + Config.StartPopupCooldownMs;
        SaveAndNotify();
    }

    public void MarkAnimatedProgress(int progress)
    {
        if (LastAnimatedProgress >= progress) return;
        State.LastAnimatedProgress = Math.Min(progress, RequiredWins);
        SaveAndNotify();
    }

    /// <summary>Releases a lost run; a won one stays until it is paid.</summary>
    public void MarkResolveSeen()
    {
        if (!IsJoined || State.ResolveSeen) return;
        State.ResolveSeen = true;
        if (!IsWon) ReleaseFromRun(Outcome);
        SaveAndNotify();
    }

    /// <summary>The player asks for the outcome that waits.</summary>
    public bool RequestResolvePresentation() =>
        Request<TroubleTrapResolveSequence>(QueueKey) || Request<TroubleTrapMenuResolveSequence>(QueueKey);

    public void AttachEventButton(SceneObject instance)
    {
        if (EventButton != null && EventButton != instance)
            Log.Warning("[TroubleTrap] An event button is already attached — the new instance replaces it.", instance);
        EventButton = instance;
    }
}
