namespace Core.LiveOps;

/// <summary>Base of the features whose round begins with an intro, and stays on record until its results are seen.</summary>
public abstract class PresentedRoundService<TSelf, TState>(string featureKey, string stateKey, string logTag)
    : TimedRoundService<TSelf, TState>(featureKey, stateKey, logTag)
    where TSelf : PresentedRoundService<TSelf, TState>
    where TState : PresentedRoundState, new()
{
    public bool NeedsStartIntro => IsUnsettled && !State.IntroShown;

    public bool HasUnseenResults => HasEvent && State.Settled;

    public virtual bool IsResultsFlowInProgress => HasEvent && State.ResultsFlowInProgress;

    protected bool IsUnsettled => HasEvent && !State.Settled;

    public void MarkStartIntroShown()
    {
        if (NeedsStartIntro) MarkIntroduced();
    }

    /// <summary>The results of a settled round are being shown.</summary>
    public void FinishEvent()
    {
        if (!IsFeatureEnabled || !HasUnseenResults || State.ResultsFlowInProgress) return;
        State.ResultsFlowInProgress = true;
        SaveAndNotify();
    }
}
