using System.Diagnostics.CodeAnalysis;

namespace Foundation.Promises;

/// <summary>Failures of promises on their way to the awaiters, who all get the same object.</summary>
static class PromiseExceptions
{
    static readonly ParkedOutcomes<Exception> s_parked = new("exception");

    static PromiseExceptions() => PromiseResultCleaner.RegisterCallback(s_parked.Clean);

    public static int Count => s_parked.Count;

    public static void Add(PromiseHandle handle, PromiseSource source, Exception exception, int awaiters) =>
        s_parked.Add(handle, source, exception, awaiters);

    public static bool TryConsume(PromiseHandle handle, [NotNullWhen(true)] out Exception? exception) =>
        s_parked.TryTake(handle, out exception);
}
