using Foundation.Unmanaged;

namespace Foundation.Timing;

/// <summary>An event of the <see cref="TimedScheduler"/>, as its callback gets it.</summary>
public struct ScheduledEventData(in ContextParams contextParameters, object handler, ScheduledEventHandle handle)
{
    public ContextParams ContextParameters = contextParameters;

    /// <summary>Unix milliseconds. A callback that moves it on is called again then.</summary>
    public long ExecutesAt;

    public readonly ScheduledEventHandle Handle = handle;

    readonly object m_handler = handler;

    internal static void Invoke(ref ScheduledEventData data, long now)
    {
        if (data.m_handler is TimedEventDelegate callback) callback(ref data, now);
        else ((ITimedEventReceiver)data.m_handler).OnTimedEventReceived(ref data, now);
    }
}

/// <summary>A handle to a pending event of the <see cref="TimedScheduler"/>. The default value refers to none.</summary>
public readonly struct ScheduledEventHandle(UFreeListAccessor<bool> isActive) : IDisposable
{
    /// <summary>False once the event has happened for the last time or was cancelled.</summary>
    public bool IsActive => isActive.IsValid && isActive.Value;

    public void Cancel()
    {
        if (isActive.IsValid) isActive.Value = false;
    }

    /// <summary>As <see cref="Cancel"/>, and frees the handle's place at once.</summary>
    public void Dispose() => isActive.TryFree();
}
