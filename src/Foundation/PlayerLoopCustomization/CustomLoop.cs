using Engine.Logging;

namespace Foundation.PlayerLoopCustomization;

/// <summary>The subscribers of one point of the frame. One that throws is logged and doesn't stop the others.</summary>
sealed class CustomLoop<T> : IDisposable where T : class
{
    readonly List<T> m_subscribers = new(16);
    readonly Action<T> m_call;
    readonly PlayerLoopInjectPoint m_point;

    public CustomLoop(Action<T> call, PlayerLoopInjectPoint point, CustomLoopPriority priority)
    {
        m_call = call;
        m_point = point;
        PlayerLoopUtility.AddCustomLoopSystem(InvokeAll, point, priority);
    }

    public void Subscribe(T subscriber)
    {
        if (m_subscribers.Contains(subscriber))
            Log.Exception(new InvalidOperationException($"Trying to add subscriber multiple times: {subscriber}"));
        else m_subscribers.Add(subscriber);
    }

    public void Dispose() => PlayerLoopUtility.RemoveCustomLoopSystem(InvokeAll, m_point);

    void InvokeAll()
    {
        // Who subscribes during the pass is called from the next frame on.
        var count = m_subscribers.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                m_call(m_subscribers[i]);
            }
            catch (Exception exception)
            {
                Log.Exception(new CallbackException($"Exception in {m_point}Loop subscriber.", exception));
            }
        }
    }
}
