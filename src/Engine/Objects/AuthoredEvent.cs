using Engine.Logging;

namespace Engine.Objects;

/// <summary>An event whose listeners are calls written in content, or delegates added in code.</summary>
public sealed class AuthoredEvent
{
    Action? m_listeners;

    [Authored] public List<AuthoredCall> Calls { get; } = [];

    /// <summary>How many calls content has put here; listeners in code don't count.</summary>
    public int AuthoredCount => Calls.Count;

    public void Add(Action listener) => m_listeners += listener;

    public void Remove(Action listener) => m_listeners -= listener;

    /// <summary>Forgets the listeners in code.</summary>
    public void RemoveAll() => m_listeners = null;

    /// <summary>Authored calls come first. One that fails is logged, and the rest are still called.</summary>
    public void Invoke()
    {
        for (int i = 0; i < Calls.Count; i++) Calls[i].Invoke(null);
        foreach (var listener in Delegate.EnumerateInvocationList(m_listeners))
        {
            try { listener(); }
            catch (Exception e) { EngineLog.CallbackFailed(listener.Target ?? this, listener.Method.Name, e); }
        }
    }
}
