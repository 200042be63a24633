using Engine.Objects;

namespace Foundation;

/// <summary>
/// An event bus. Delivers events synchronously to all listeners of their type and channel: lower priority values first, the
/// newest first among equals. The set of listeners is fixed when a send begins, and a handler that throws is logged and doesn't
/// stop the others. Main thread only; a send allocates nothing.
/// </summary>
public sealed partial class EventManager : IDisposable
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
}
