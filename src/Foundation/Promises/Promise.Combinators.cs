namespace Foundation.Promises;

/// <summary>Combinators: one promise from several.</summary>
public readonly partial struct Promise
{
    /// <summary>
    /// Ends when all have succeeded, or with the failure of the first in the given order that has failed, once those
    /// before it have succeeded.
    /// </summary>
    public static Promise WhenAll(IEnumerable<Promise> promises) => WhenAll(promises.ToArray());

    /// <inheritdoc cref="WhenAll(IEnumerable{Promise})"/>
    public static async Promise WhenAll(params Promise[] promises)
    {
        var held = 0;
        var taken = 0;
        try
        {
            // All are held from the start: one may end long before its turn comes.
            for (; held < promises.Length; held++) promises[held].Hold();
            while (taken < held) await new HeldPromise(promises[taken++]);
        }
        finally
        {
            while (taken < held) promises[taken++].ReleaseHold();
        }
    }

    /// <summary>Ends with the first to end, and fails if that one has failed. The other runs on.</summary>
    /// <returns>The winner, for comparison; its outcome has been taken.</returns>
    public static async Promise<Promise> Race(Promise a, Promise b)
    {
        a.Hold();
        b.Hold();
        while (!a.IsCompleted && !b.IsCompleted) await Yield();
        var (winner, loser) = a.IsCompleted ? (a, b) : (b, a);
        loser.ReleaseHold();
        winner.TakeOutcome();
        return winner;
    }

    /// <summary>Calls the action that many times, with pauses between. A failure of the action is logged and ends it.</summary>
    /// <param name="interval">Seconds of play.</param>
    /// <param name="waitFirst">Whether to pause before the first call, too.</param>
    public static Promise Repeat(
        int count, float interval, Action action, bool waitFirst = false, CancellationToken token = default) =>
        Repeat(count, interval, _ => action(), waitFirst, token);

    /// <inheritdoc cref="Repeat(int, float, Action, bool, CancellationToken)"/>
    public static Promise Repeat(
        int count, float interval, Action<int> action, bool waitFirst = false, CancellationToken token = default)
    {
        return RepeatAsync(count, interval, Call, waitFirst, token);

        Promise Call(int index)
        {
            action(index);
            return Resolved();
        }
    }

    /// <inheritdoc cref="Repeat(int, float, Action, bool, CancellationToken)"/>
    public static Promise Repeat(
        int count, float interval, Func<Promise> action, bool waitFirst = false, CancellationToken token = default) =>
        RepeatAsync(count, interval, _ => action(), waitFirst, token);

    static async Promise RepeatAsync(
        int count, float interval, Func<int, Promise> action, bool waitFirst, CancellationToken token)
    {
        if (waitFirst) await Wait(interval, token);
        for (var i = 0; i < count; i++)
        {
            if (i > 0) await Wait(interval, token);
            token.ThrowIfCancellationRequested();
            try
            {
                await action(i);
            }
            catch (Exception exception)
            {
                Log.Exception(new PromiseException("Exception in Repeat", exception));
                return;
            }
        }
    }
}
