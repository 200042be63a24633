namespace Foundation.Sequences;

/// <summary>A flow that runs by itself when its turn comes: a popup that shows up, a reward that is handed over.</summary>
public interface ISequence
{
    /// <summary>The value of <see cref="GetPriority"/> that leaves the priority to the parent.</summary>
    const float UnsetPriority = float.MaxValue;

    /// <summary>The value of <see cref="GetConditions"/> that leaves the conditions to the parent.</summary>
    const int UnsetConditions = int.MaxValue;

    string Name => "unknown";

    /// <summary>Runs the flow to its end.</summary>
    Promise ExecuteSequenceAsync();

    /// <summary>Whether there is something to show now.</summary>
    bool CanExecuteSequence();

    /// <summary>Lower ones run earlier.</summary>
    float GetPriority() => UnsetPriority;

    /// <summary>The bit mask of the conditions that hold the flow back.</summary>
    int GetConditions() => UnsetConditions;

    /// <summary>Offers the flow, and those below it, to a queue.</summary>
    void Enqueue(Action<IBlockSequence, float, int> enqueueFunc, float priority, int conditions);
}
