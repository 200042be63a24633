using System.Diagnostics.CodeAnalysis;

namespace Foundation.Promises;

/// <summary>Stores the exceptions of failed promises until the awaiters take them; all get the same exception object.</summary>
static class PromiseExceptions
{
    static readonly ParkedOutcomes<Exception> s_parked = new("exception");

    public static int Count => s_parked.Count;

    public static void Add(Promise promise, Exception exception, int awaiters) => s_parked.Add(promise, exception, awaiters);

    public static bool TryConsume(Promise promise, [NotNullWhen(true)] out Exception? exception) =>
        s_parked.TryTake(promise, out exception);
}
