/*
 * Forms a tree of flows and offers it to a queue. Enqueue passes this node to the callback first
 * and then descends into the runtime children. CollectAllSequenceRewards walks the same children
 * without a queue and then saves. The base node reports that it cannot execute; a subclass
 * overrides CanExecuteSequence and ExecuteSequenceAsync to show something.
 */
using Engine.Objects;

namespace Foundation.Sequences;

/// <summary>
/// A node in the tree of flows. Its children inherit its priority and conditions unless they have their own. The node itself shows
/// nothing.
/// </summary>
public class Sequence : DataAsset, IBlockSequence
{
    readonly List<ISequence> m_runtimeChildren = new(4);

    [Authored] int m_conditions = ISequence.UnsetConditions;

    [Authored] public float Priority { get; set; } = ISequence.UnsetPriority;

    public event Action? OnStart;

    public event Action? OnEnd;

    protected bool IsCancelled { get; private set; }

    public IEnumerable<ISequence> Children => m_runtimeChildren.Distinct();

    public float GetPriority() => Priority;

    public int GetConditions() => m_conditions;

    public void AddChildRuntime(ISequence sequence) => m_runtimeChildren.Add(sequence);

    public void ClearRuntimeChildren() => m_runtimeChildren.Clear();

    public virtual void Enqueue(Action<IBlockSequence, float, int> enqueueFunc, float priority, int conditions)
    {
        enqueueFunc(this, priority, conditions);
        foreach (var child in m_runtimeChildren)
        {
            // With Priority 5, a child that returns UnsetPriority is enqueued with 5, while one
            // that returns 2 keeps 2 and runs earlier. Conditions follow the same rule on their
            // own, so a child can inherit one and set the other.
            float own = child.GetPriority();
            int ownConditions = child.GetConditions();
            child.Enqueue(
                enqueueFunc,
                own == ISequence.UnsetPriority ? Priority : own,
                ownConditions == ISequence.UnsetConditions ? m_conditions : ownConditions);
        }
    }

    public virtual async Promise ExecuteSequenceAsync()
    {
        await Promise.Resolved();
        Listeners.Notify(OnStart);
        // Drops a cancellation left from an earlier run, since the same instance can run again.
        IsCancelled = false;
        Listeners.Notify(OnEnd);
    }

    /// <summary>For flows that look at <see cref="IsCancelled"/> while they run.</summary>
    public void Cancel() => IsCancelled = true;

    public virtual bool CanExecuteSequence() => false;

    public virtual bool WillExecuteBlockAction() => true;

    public virtual void CollectAllSequenceRewards()
    {
        foreach (var child in m_runtimeChildren)
        {
            if (child is IBlockSequence sequence) Collect(sequence);
        }

        // Saves after all children have handed over their rewards. A child that uses this same
        // method has already saved its own branch by then.
        GlobalSave.SaveToDisk();
    }

    protected void SetConditions(int conditions) => m_conditions = conditions;

    void Collect(IBlockSequence child)
    {
        // A child that throws must not keep its siblings from handing over their rewards or
        // prevent the save, so the exception is logged and the loop goes on.
        try { child.CollectAllSequenceRewards(); }
        catch (Exception exception)
        {
            Log.Exception(
                new InvalidOperationException($"Sequence: Failed to collect all sequence rewards: {child.Name}", exception),
                this);
        }
    }
}
