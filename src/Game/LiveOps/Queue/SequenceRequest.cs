using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>A flow's place in the queue, and what became of it.</summary>
sealed class SequenceRequest(IBlockSequence sequence, float priority, SequenceExecutionCondition conditions, bool bypassCanExecute)
{
    public IBlockSequence Sequence => sequence;

    /// <summary>Lower ones run first.</summary>
    public float Priority => priority;

    public SequenceExecutionCondition Conditions => conditions;

    public bool BypassCanExecute => bypassCanExecute;

    /// <summary>The request will use up one of the menu loop's shows.</summary>
    public bool IsCounted { get; set; }

    public RequestState State { get; set; }
}
