namespace Core.UI;

/// <summary>
/// A reference-counted block. <see cref="Save"/> opens a scope with a count of its own; holds from before it count again when it
/// ends, and those taken inside it end with it.
/// </summary>
public sealed class ReferenceCountedBlocker
{
    readonly string m_name;
    readonly Action? m_onBlock, m_onUnblock;

    /// <summary>
    /// A stack; the last scope is the active one. Generations are never reused, so a stale hold can't release a newer one.
    /// </summary>
    readonly List<Scope> m_scopes = new(8) { new Scope(0, 0) };

    int m_lastGeneration;

    public ReferenceCountedBlocker(string name, Action? onBlock = null, Action? onUnblock = null)
    {
        (m_name, m_onBlock, m_onUnblock) = (name, onBlock, onUnblock);
        onUnblock?.Invoke();
    }

    public bool IsBlocked => m_scopes[^1].Count > 0;

    public Disposable Block()
    {
        var scope = m_scopes[^1];
        SetCount(m_scopes.Count - 1, scope.Count + 1);
        return new Disposable(this, scope.Generation);
    }

    public void Unblock(int generation)
    {
        int index = IndexOf(generation);
        if (index < 0) return;
        int count = m_scopes[index].Count;
        if (count > 0) SetCount(index, count - 1);
        else Log.Warning($"[{m_name}][unblock] Unblock called when already unlocked. LockCount: {count}");
    }

    /// <summary>Opens a scope that begins with the present count.</summary>
    public BlockerState Save()
    {
        var scope = new Scope(++m_lastGeneration, m_scopes[^1].Count);
        m_scopes.Add(scope);
        return new BlockerState(this, scope.Generation, scope.Count);
    }

    /// <summary>Unblocks the state's scope.</summary>
    public void Reset(in BlockerState state)
    {
        int index = IndexOf(state.Generation);
        if (index > 0) SetCount(index, 0);
    }

    /// <summary>Ends the state's scope. A scope that was opened after it goes on until its own end.</summary>
    public void Restore(in BlockerState state)
    {
        int index = IndexOf(state.Generation);
        if (index <= 0) return;
        m_scopes.RemoveAt(index);
        if (index == m_scopes.Count) (IsBlocked ? m_onBlock : m_onUnblock)?.Invoke();
    }

    void SetCount(int index, int count)
    {
        bool wasBlocked = IsBlocked;
        m_scopes[index] = m_scopes[index] with { Count = count };
        if (IsBlocked != wasBlocked) (IsBlocked ? m_onBlock : m_onUnblock)?.Invoke();
    }

    int IndexOf(int generation)
    {
        int index = m_scopes.Count - 1;
        while (index >= 0 && m_scopes[index].Generation != generation) index--;
        return index;
    }

    readonly record struct Scope(int Generation, int Count);

    /// <summary>One hold. Each copy releases once, so keep a single copy.</summary>
    public struct Disposable(ReferenceCountedBlocker blocker, int generation) : IDisposable
    {
        ReferenceCountedBlocker? m_blocker = blocker;

        public void Dispose()
        {
            var held = m_blocker;
            m_blocker = null;
            held?.Unblock(generation);
        }
    }

    /// <summary>An open scope; disposing ends it.</summary>
    public readonly struct BlockerState(ReferenceCountedBlocker? blocker, int generation, int count) : IDisposable
    {
        public int Generation => generation;

        /// <summary>The holds when the scope was opened.</summary>
        public int Count => count;

        public void Dispose() => blocker?.Restore(this);
    }
}
