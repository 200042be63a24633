namespace Foundation.Promises;

/// <summary>Stores results of one type until the awaiters take them.</summary>
sealed class PromiseResult<T> : PromiseResult
{
    static readonly PromiseResult<T> s_store = new();

    readonly ParkedOutcomes<T> m_parked = new("result");

    public static int Count => s_store.m_parked.Count;

    public static void Add(Promise promise, T result, int awaiters)
    {
        promise.Source!.SetResults(promise.Handle, s_store);
        s_store.m_parked.Add(promise, result, awaiters);
    }

    public static T Consume(Promise promise) =>
        s_store.m_parked.TryTake(promise, out var result) ? result : throw new PromiseException(
            $"Promise result not found for handle: {promise.Handle}. " +
            "This can happen if the promise was never resolved or if it was already consumed.");

    public override void ConsumeIfExists(Promise promise) => m_parked.TryTake(promise, out _);
}

/// <summary>Lets an awaiter that doesn't know the result's type discard it.</summary>
abstract class PromiseResult
{
    public abstract void ConsumeIfExists(Promise promise);
}
