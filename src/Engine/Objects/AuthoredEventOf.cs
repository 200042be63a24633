using Engine.Logging;

namespace Engine.Objects;

/// <summary>An <see cref="AuthoredEvent"/> that carries a value.</summary>
public sealed class AuthoredEvent<T>
{
    Action<T>? m_listeners;

    [Authored] public List<AuthoredCall> Calls { get; } = [];

    /// <inheritdoc cref="AuthoredEvent.AuthoredCount"/>
    public int AuthoredCount => Calls.Count;

    public void Add(Action<T> listener) => m_listeners += listener;

    public void Remove(Action<T> listener) => m_listeners -= listener;

    /// <inheritdoc cref="AuthoredEvent.RemoveAll"/>
    public void RemoveAll() => m_listeners = null;

    /// <inheritdoc cref="AuthoredEvent.Invoke"/>
    public void Invoke(T value)
    {
        if (Calls.Count > 0)
        {
            object? boxed = value;
            for (int i = 0; i < Calls.Count; i++) Calls[i].Invoke(boxed);
        }

        foreach (var listener in Delegate.EnumerateInvocationList(m_listeners))
        {
            try { listener(value); }
            catch (Exception e) { EngineLog.CallbackFailed(listener.Target ?? this, listener.Method.Name, e); }
        }
    }
}
