using Core.UI;
using Foundation.Sequences;

namespace Core.LiveOps;

/// <summary>
/// Base of a flow in code. It takes its priority and conditions from the <see cref="MenuFlow"/> that it is attached to.
/// </summary>
public abstract class BlockSequence : IBlockSequence
{
    public abstract string Name { get; }

    /// <summary>The screens that it opens by itself. Asked for only while there is a hub.</summary>
    public virtual IReadOnlyList<ScreenSlot> Opens => [];

    /// <summary>Asked by the queue. A flow may bring its feature up to date first.</summary>
    public abstract bool CanExecuteSequence();

    /// <summary>
    /// Why it would open nothing now, in words for testers; null if it would. It changes nothing: a flow whose
    /// <see cref="CanExecuteSequence"/> does must override it.
    /// </summary>
    public virtual string? FindRefusal() =>
        CanExecuteSequence() ? null : $"it has nothing to show ({GetType().Name}.{nameof(CanExecuteSequence)})";

    /// <summary>
    /// All other flows wait until this ends, the success popup among them: it must complete however its screen is closed.
    /// </summary>
    public abstract Promise ExecuteSequenceAsync();

    public virtual bool WillExecuteBlockAction() => false;

    public virtual void CollectAllSequenceRewards() { }

    public void Enqueue(Action<IBlockSequence, float, int> enqueueFunc, float priority, int conditions) =>
        enqueueFunc(this, priority, conditions);
}
