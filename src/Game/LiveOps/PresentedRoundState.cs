namespace Core.LiveOps;

/// <summary>How far a round of a <see cref="PresentedRoundService{TSelf, TState}"/> has come.</summary>
public abstract class PresentedRoundState : TimedRoundState
{
    /// <summary>The player has finished the round, or its time ran out.</summary>
    public bool Settled { get; set; }

    public bool ResultsFlowInProgress { get; set; }
}
