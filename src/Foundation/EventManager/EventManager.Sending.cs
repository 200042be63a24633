namespace Foundation;

public sealed partial class EventManager
{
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
