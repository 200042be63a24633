using System.Diagnostics.CodeAnalysis;

namespace Foundation.Promises;

/// <summary>Failures of promises on their way to the awaiters, who all get the same object.</summary>
static class PromiseExceptions
{
    static readonly ParkedOutcomes<Exception> s_parked = new("exception");

    public static int Count => s_parked.Count;

    public static void Add(Promise promise, Exception exception, int awaiters) => s_parked.Add(promise, exception, awaiters);

    public static bool TryConsume(Promise promise, [NotNullWhen(true)] out Exception? exception) =>
        s_parked.TryTake(promise, out exception);
}
