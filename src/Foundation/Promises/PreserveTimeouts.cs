using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Frees promises that were kept for awaiters who never came, and reports those that stay pending.</summary>
static class PreserveTimeouts
{
    const float PreserveTimeoutSeconds = 15;

    static readonly List<PendingPreserveTimeout> s_pending = new(64);

    static bool s_isChecking;

    public static void Preserve(Promise promise, int count)
    {
        if (promise.Source is null) throw new InvalidPromiseException("Cannot preserve an empty promise.");
        if (!promise.Source.IncrementPreservedCount(promise.Handle, count)) return;
        s_pending.Add(new PendingPreserveTimeout(promise.Source, promise.Handle, TimeUtility.UnscaledTime));
        if (!s_isChecking) CheckAsync().Forget();
    }

    static async Promise CheckAsync()
    {
        s_isChecking = true;
        try
        {
            while (s_pending.Count > 0)
            {
                await Promise.Wait(PreserveTimeoutSeconds);
                Check(TimeUtility.UnscaledTime);
            }
        }
        finally
        {
            s_isChecking = false;
        }
    }

    static void Check(float now)
    {
        for (var i = s_pending.Count - 1; i >= 0; i--)
        {
            var (source, handle, time) = s_pending[i];
            if (source.IsValid(handle))
            {
                if (now - time < PreserveTimeoutSeconds) continue;
                if (!source.GetIsCompleted(handle))
                {
                    PromiseLog.Warning(
                        $"Promise {source.GetDebugInfo(handle)} preserved {now - time:F0}s. Awaiters: {source.GetAwaiterCount(handle)}.");
                    s_pending[i] = s_pending[i] with { PreserveTime = now };
                    continue;
                }
                source.DeletePromise(handle);
            }
            s_pending.RemoveAt(i);
        }
    }

    readonly record struct PendingPreserveTimeout(PromiseSource Source, PromiseHandle Handle, float PreserveTime);
}
