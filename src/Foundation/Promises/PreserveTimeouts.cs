/*
 * Watches preserved promises from a list that Check goes through on the cleaner's rounds. With
 * rounds about 10 seconds apart, a promise preserved just after one is passed over at the next and
 * handled at about 20 seconds.
 */
using Foundation.Timing;

namespace Foundation.Promises;

/// <summary>Frees preserved promises that were never awaited, and reports those that stay pending.</summary>
static class PreserveTimeouts
{
    const float PreserveTimeoutSeconds = 15;

    static readonly List<PendingPreserveTimeout> s_pending = new(64);

    static PreserveTimeouts() => PromiseResultCleaner.RegisterCallback(Check);

    public static void Preserve(Promise promise, int count)
    {
        if (promise.Source!.IncrementPreservedCount(promise.Handle, count))
            s_pending.Add(new PendingPreserveTimeout(promise, TimeUtility.UnscaledTime));
    }

    static void Check()
    {
        var now = TimeUtility.UnscaledTime;
        // Backwards, so that RemoveAt shifts only entries already visited.
        for (var i = s_pending.Count - 1; i >= 0; i--)
        {
            var (promise, time) = s_pending[i];
            var source = promise.Source!;
            // An entry that is no longer valid needs no release and is just removed from the list.
            if (source.IsValid(promise.Handle))
            {
                if (now - time < PreserveTimeoutSeconds) continue;
                if (!promise.IsCompleted)
                {
                    Log.Warning($"[Promise] Promise {promise.GetDebugInfo()} preserved {now - time:F0}s. Awaiters: "
                        + $"{source.GetAwaiterCount(promise.Handle)}.");
                    // Restarting the clock spaces out the warnings instead of repeating them on
                    // each round.
                    s_pending[i] = new PendingPreserveTimeout(promise, now);
                    continue;
                }
                source.EndPreservation(promise.Handle);
            }
            s_pending.RemoveAt(i);
        }
    }

    readonly record struct PendingPreserveTimeout(Promise Promise, float PreserveTime);
}
