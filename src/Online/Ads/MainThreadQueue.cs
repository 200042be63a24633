using System.Collections.Concurrent;
using Engine.Loop;

namespace DorvoBrumo.Ads;

/// <summary>Brings the SDKs' callbacks to the main thread, and runs delayed steps there.</summary>
sealed class MainThreadQueue
{
    readonly ConcurrentQueue<Action> m_callbacks = new();

    /// <summary>Ordered by the real time at which each is due.</summary>
    readonly PriorityQueue<Action, double> m_scheduled = new();

    /// <summary>At once if the caller is on the main thread.</summary>
    public void Post(Action action)
    {
        if (MainThread.IsCurrent) action();
        else m_callbacks.Enqueue(action);
    }

    /// <summary>In real time, and in the next update at the earliest.</summary>
    public void Schedule(double delaySeconds, Action action) =>
        Post(() => m_scheduled.Enqueue(action, Math.BitIncrement(Time.SinceStart + delaySeconds)));

    public void Drain()
    {
        while (m_callbacks.TryDequeue(out var action)) Log.Guard(action);
    }

    public void Update()
    {
        Drain();
        double now = Time.SinceStart;
        while (m_scheduled.TryPeek(out _, out double dueAt) && dueAt <= now) Log.Guard(m_scheduled.Dequeue());
    }
}
