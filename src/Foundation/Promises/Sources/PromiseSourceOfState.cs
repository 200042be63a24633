namespace Foundation.Promises;

/// <summary>A source that keeps a small state beside each entry.</summary>
public abstract class PromiseSource<TState> : PromiseSource where TState : struct
{
    TState[] m_states;

    protected PromiseSource() => m_states = new TState[Capacity];

    public virtual Promise AllocatePromise(in TState state)
    {
        var handle = Allocate();
        m_states[handle.Id] = state;
        return new Promise(this, handle);
    }

    /// <summary>The state in place. The handle is not checked, and the reference holds only until the next allocation.</summary>
    protected ref TState GetState(PromiseHandle handle) => ref m_states[handle.Id];

    protected override void OnEntriesResized(int newSize) => Array.Resize(ref m_states, newSize);

    protected override void OnEntryDeleted(PromiseHandle handle) => m_states[handle.Id] = default;
}
