using Foundation.Collections;
using Foundation.PlayerLoopCustomization;
using Foundation.Unmanaged;

namespace Foundation.Timing;

/// <summary>
/// Runs callbacks at wall-clock times, before the updates of the first frame in which they are due. With a static callback and
/// its values in <see cref="ContextParams"/> nothing is allocated. Get it with <c>DI.Resolve</c>.
/// </summary>
public sealed class TimedScheduler : IBeforeUpdateSubscriber, IDisposable
{
    const int StartCapacity = 128;

    /// <summary>After a long pause a repeating event catches up on at most this many runs, and then ends.</summary>
    const int MostRunsPerUpdate = 5;

    readonly PriorityList<ScheduledEventData> m_eventDataList = new(StartCapacity);
    readonly UFreeList<bool> m_isActives = new(StartCapacity, Allocator.Persistent);

    public TimedScheduler()
    {
        Now = TimeUtility.UnixMilliseconds;
        DI.Resolve<IUpdateSubscriptionManager>().Subscribe(this);
    }

    /// <summary>Unix milliseconds of the last update.</summary>
    public long Now { get; private set; }

    public ScheduledEventHandle Schedule(in ContextParams contextParams, long executeAt, TimedEventDelegate callback) =>
        Add(contextParams, executeAt, callback);

    public ScheduledEventHandle Schedule(in ContextParams contextParams, long executeAt, ITimedEventReceiver receiver) =>
        Add(contextParams, executeAt, receiver);

    /// <param name="delay">Milliseconds from the last update on.</param>
    public ScheduledEventHandle ScheduleOffset(in ContextParams contextParams, long delay, TimedEventDelegate callback) =>
        Schedule(contextParams, Now + delay, callback);

    public void OnBeforeUpdate() => Update(TimeUtility.UnixMilliseconds);

    public void Update(long time)
    {
        Now = time;
        while (m_eventDataList.Count > 0)
        {
            var data = m_eventDataList[0];
            if (data.Handle.IsActive && time < data.ExecutesAt) return;

            m_eventDataList.RemoveAt(0);
            if (data.Handle.IsActive) Run(ref data, time);
            if (data.Handle.IsActive && data.ExecutesAt > time) m_eventDataList.Add(data, data.ExecutesAt);
            else data.Handle.Dispose();
        }
    }

    public void Dispose()
    {
        m_eventDataList.Clear();
        m_isActives.Dispose();
    }

    ScheduledEventHandle Add(in ContextParams contextParams, long executeAt, object handler)
    {
        var handle = new ScheduledEventHandle(m_isActives.Add(true));
        m_eventDataList.Add(new ScheduledEventData(contextParams, handler, handle) { ExecutesAt = executeAt }, executeAt);
        return handle;
    }

    static void Run(ref ScheduledEventData data, long time)
    {
        try
        {
            long ranAt;
            int runs = 0;
            do
            {
                ranAt = data.ExecutesAt;
                ScheduledEventData.Invoke(ref data, time);
            }
            while (++runs < MostRunsPerUpdate && data.Handle.IsActive && data.ExecutesAt > ranAt && data.ExecutesAt <= time);
        }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException("Exception in scheduled event", e));
            data.Handle.Dispose();
        }
    }
}

/// <param name="now">Unix milliseconds.</param>
public delegate void TimedEventDelegate(ref ScheduledEventData data, long now);
