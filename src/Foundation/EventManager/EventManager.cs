using Engine.Objects;

namespace Foundation;

/// <summary>
/// An event bus. Delivers events synchronously to all listeners of their type and channel: lower priority values first, the
/// newest first among equals. The set of listeners is fixed when a send begins, and a handler that throws is logged and doesn't
/// stop the others. Main thread only; a send allocates nothing.
/// </summary>
public sealed class EventManager : IDisposable
{
    public const int DefaultChannel = -1;
    const int DefaultCapacity = 1024;
    const int MaxCallDepth = 31;

    readonly Dictionary<(int Channel, Type Kind), List<(object Handler, Priority Priority)>> m_handlers = [];

    // Every send in progress owns a segment of this stack, so that handlers may add, remove and send meanwhile.
    object[] m_dispatchStack;
    int m_dispatchTop;
    int m_callDepth;

    public EventManager() : this(DefaultCapacity) { }

    public EventManager(int capacity) => m_dispatchStack = new object[Math.Max(capacity, 1)];

    /// <summary>Live registrations.</summary>
    public int Count { get; private set; }

    public void AddListener(IEventHandler handler, Priority priority = Priority.Normal, int channel = DefaultChannel) =>
        Add(handler, priority, channel, typeof(VoidEvent));

    public void AddListener<T>(IEventHandler<T> handler, Priority priority = Priority.Normal, int channel = DefaultChannel)
        where T : struct, IEvent =>
        Add(handler, priority, channel, typeof(T));

    public void RemoveListener(IEventHandler handler, int channel = DefaultChannel) =>
        Remove(handler, channel, typeof(VoidEvent));

    public void RemoveListener<T>(IEventHandler<T> handler, int channel = DefaultChannel) where T : struct, IEvent =>
        Remove(handler, channel, typeof(T));

    /// <summary>A send in progress still reaches those it began with.</summary>
    public void Clear()
    {
        m_handlers.Clear();
        Count = 0;
    }

    public void Dispose() => Clear();

    void Add(object? handler, Priority priority, int channel, Type kind)
    {
        if (ReferenceEquals(handler, null))
        {
            Log.Exception(new ArgumentException(
                $"Cannot add null handler to event manager ({kind.FullName}, {channel}, {priority})"));
            return;
        }

        if (handler is EngineObject { IsDestroyed: true })
        {
            Log.Exception(new ArgumentException("Trying to add destroyed Object as a handler. Still adding the handler, but it "
                + $"can cause problems on the receiver side. ({kind.FullName}, {channel}, {priority})"));
        }

        if (!m_handlers.TryGetValue((channel, kind), out var handlers))
            m_handlers[(channel, kind)] = handlers = new List<(object, Priority)>(8);
        int at = handlers.Count;
        for (int i = handlers.Count - 1; i >= 0; i--)
        {
            if (ReferenceEquals(handlers[i].Handler, handler))
            {
                Log.Exception(new ArgumentException(
                    $"Handler already registered ({handler.GetType().FullName}, {kind.FullName}, {channel}, {priority})"));
                return;
            }

            if (handlers[i].Priority >= priority) at = i;
        }

        handlers.Insert(at, (handler, priority));
        Count++;
    }

    void Remove(object? handler, int channel, Type kind)
    {
        if (!m_handlers.TryGetValue((channel, kind), out var handlers)) return;
        for (int i = 0; i < handlers.Count; i++)
        {
            if (!ReferenceEquals(handlers[i].Handler, handler)) continue;
            handlers.RemoveAt(i);
            Count--;
            return;
        }
    }

    /// <summary>Handlers work on the caller's own value. Returns how many were addressed, consumed or not.</summary>
    public int SendEvent<T>(ref T evt, int channel = DefaultChannel) where T : struct, IEvent
    {
        int start = m_dispatchTop;
        int count = Collect(channel, typeof(T));
        for (int i = 0; i < count; i++)
        {
            // Read anew each time: a nested send may have replaced the stack.
            var handler = m_dispatchStack[start + i];
            try
            {
                ((IEventHandler<T>)handler).OnEventReceived(ref evt);
                if (evt.IsConsumed) break;
            }
            catch (Exception e)
            {
                Log.Exception(new InvalidOperationException(
                    $"Exception in event handler of type {typeof(T).FullName}, {handler}, {i}", e));
            }
        }

        Release(start, count);
        return count;
    }

    /// <summary>Handlers share a copy; the caller's value stays as it is.</summary>
    public int SendEvent<T>(T evt, int channel = DefaultChannel) where T : struct, IEvent => SendEvent(ref evt, channel);

    /// <summary>Sends a signal without data. It can be nested 31 times; one more is an error of the caller.</summary>
    public void SendEvent(int channel = DefaultChannel)
    {
        if (m_callDepth >= MaxCallDepth) throw new InvalidOperationException($"EventManager depth overflow ({m_callDepth})");
        int start = m_dispatchTop;
        int count = Collect(channel, typeof(VoidEvent));
        m_callDepth++;
        for (int i = 0; i < count; i++)
        {
            try { (m_dispatchStack[start + i] as IEventHandler)?.OnEventReceived(); }
            catch (Exception e)
            {
                Log.Exception(new InvalidOperationException("Exception in event handler of typeless event", e));
            }
        }

        Release(start, count);
        m_callDepth--;
    }

    /// <summary>Puts the handlers of an address on the stack in the order of delivery.</summary>
    int Collect(int channel, Type kind)
    {
        if (!m_handlers.TryGetValue((channel, kind), out var handlers) || handlers.Count == 0) return 0;
        int end = m_dispatchTop + handlers.Count;
        if (end > m_dispatchStack.Length) Array.Resize(ref m_dispatchStack, Math.Max(end, m_dispatchStack.Length * 2));
        foreach (var (handler, _) in handlers) m_dispatchStack[m_dispatchTop++] = handler;
        return handlers.Count;
    }

    void Release(int start, int count)
    {
        Array.Clear(m_dispatchStack, start, count);
        m_dispatchTop = start;
    }
}

/// <summary>The event type of signals without data.</summary>
public readonly struct VoidEvent : IEvent
{
    public bool IsConsumed => false;
}
