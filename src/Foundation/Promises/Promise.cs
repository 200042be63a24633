using System.Runtime.CompilerServices;
using System.Text;

namespace Foundation.Promises;

/// <summary>
/// What an asynchronous method of the game returns, and what it awaits. A promise is a small value that owns nothing: it
/// carries its outcome itself when it was known at once, and otherwise names a pooled entry, so that waiting allocates
/// nothing. Promises belong to the main thread.
/// </summary>
/// <remarks>
/// An entry lives while somebody awaits it. To await a promise later, after it may have ended, or more than once, call
/// <see cref="PromiseExtensions.Preserve(Promise, int)"/> when it is made.
/// </remarks>
[AsyncMethodBuilder(typeof(AsyncPromiseMethodBuilder))]
public readonly partial struct Promise : IEquatable<Promise>
{
    internal Promise(PromiseSource source, PromiseHandle handle)
    {
        Source = source;
        Handle = handle;
    }

    /// <summary>Who completes the promise; none for one that was complete from the start.</summary>
    public PromiseSource? Source { get; internal init; }

    public PromiseHandle Handle { get; internal init; }

    public bool HasLocalResult { get; internal init; }

    public Exception? LocalException { get; internal init; }

    public bool HasLocalException => LocalException is not null;

    /// <summary>Whether one more method could still wait for it.</summary>
    public bool IsAwaitable => Source is not null && Source.IsAwaitable(Handle);

    /// <summary>Set on the untyped view of a <see cref="Promise{T}"/>: where the result lies that an awaiter of this view passes over.</summary>
    internal PromiseResult? TypedResults { get; init; }

    public static Promise Resolved() => new() { HasLocalResult = true };

    public static Promise<T> Resolved<T>(T result) => result;

    public static Promise Failed(Exception exception) => new() { LocalException = exception };

    /// <summary>
    /// A promise that the caller completes by hand: <see cref="ManualResolutionPromiseExtensions.Resolve(Promise)"/>,
    /// <c>Fail</c> or <c>Delete</c>. It fails when the token is cancelled.
    /// </summary>
    public static Promise Create(CancellationToken token = default) =>
        PromiseSourceFactory.GetOrCreate<ManualResolutionPromiseSource>().Create(token);

    /// <summary>Appends how many promises and waiting methods there are, for the debug panel.</summary>
    public static void GetSummary(StringBuilder text)
    {
        PromiseSource.GetSummaries(text);
        StateMachineUsage.GetSummaries(text);
    }

    public PromiseAwaiter GetAwaiter() => new(this);

    /// <summary>Two promises are equal when they name the same entry; all that carry their outcome themselves are equal.</summary>
    public bool Equals(Promise other) => Handle == other.Handle;

    public override bool Equals(object? other) => other is Promise promise && Equals(promise);

    public override int GetHashCode() => Handle.GetHashCode();

    public static bool operator ==(Promise a, Promise b) => a.Equals(b);

    public static bool operator !=(Promise a, Promise b) => !a.Equals(b);
}
