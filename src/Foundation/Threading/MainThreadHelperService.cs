using Engine.Logging;

namespace Foundation;

/// <summary>
/// Runs the work posted through <see cref="ThreadUtility"/>, a limited amount per frame, so that a burst doesn't stall a frame.
/// </summary>
public sealed class MainThreadHelperService : Service<MainThreadHelperService>
{
    const int MostCallsPerFrame = 64;

    public override void OnCreate()
    {
        base.OnCreate();
        ThreadUtility.MainThreadId = Environment.CurrentManagedThreadId;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        for (int i = 0; i < MostCallsPerFrame; i++)
        {
            if (!ThreadUtility.ActionQueue.TryDequeue(out var callback)) return;
            try { callback(); }
            catch (Exception e) { Log.Exception(new CallbackException("Exception thrown in MainThreadQueueConsumer", e)); }
        }

        Log.Exception(new InvalidOperationException(
            $"MainThreadQueueConsumer exceeded max count of {MostCallsPerFrame}. "
            + $"Remaining actions: {ThreadUtility.ActionQueue.Count}"));
    }
}
