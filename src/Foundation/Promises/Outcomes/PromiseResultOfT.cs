/*
 * Parks results in one store per result type, keyed by handle, until awaiters consume them or
 * discard them through the base class.
 */
namespace Foundation.Promises;

/// <summary>Results of one type on their way to the awaiters.</summary>
sealed class PromiseResult<T> : PromiseResult
{
    public static readonly PromiseResult<T> Store = new();

    readonly ParkedOutcomes<T> m_parked = new("result");

    PromiseResult() => PromiseResultCleaner.RegisterCallback(m_parked.Clean);

    public static int Count => Store.m_parked.Count;

    public static void Add(PromiseHandle handle, PromiseSource source, T result, int awaiters) =>
        Store.m_parked.Add(handle, source, result, awaiters);

    /// <summary>
    /// Each call uses up one awaiter's share: with awaiters 2, two calls succeed and a third
    /// throws. A result added with 0 isn't used up by taking.
    /// </summary>
    public static T Consume(PromiseHandle handle) =>
        Store.m_parked.TryTake(handle, out var result) ? result : throw new PromiseException(
            $"Promise result not found for handle: {handle}. " +
            "This can happen if the promise was never resolved or if it was already consumed.");

    public override void ConsumeIfExists(PromiseHandle handle) => m_parked.TryTake(handle, out _);
}
