namespace Foundation.Sequences;

/// <summary>A flow that a queue can run.</summary>
public interface IBlockSequence : ISequence
{
    /// <summary>Whether input is blocked while it runs.</summary>
    bool WillExecuteBlockAction();

    /// <summary>Hands over all rewards that the flow would have shown, without showing anything.</summary>
    void CollectAllSequenceRewards();
}
