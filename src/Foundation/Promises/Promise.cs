using System.Runtime.CompilerServices;
using System.Text;

namespace Foundation.Promises;

/// <summary>
/// The game's lightweight task type, returned and awaited by its asynchronous methods. A promise is a small value that owns
/// nothing: it carries its outcome itself when that was known at once, and otherwise refers to a pooled entry, so that waiting
/// allocates nothing. Promises belong to the main thread.
/// </summary>
/// <remarks>
/// An entry lives while it is awaited. To await a promise that may have ended by then, or more than once, call
/// <see cref="PromiseExtensions.Preserve(Promise, int)"/> when it is made.
/// </remarks>
[AsyncMethodBuilder(typeof(AsyncPromiseMethodBuilder))]
public readonly partial struct Promise : IEquatable<Promise>
{
    /// <summary>
    /// The source of a pending promise, or the exception of one that failed at once; the handle tells which. Promises are
    /// copied much, and two fields fit into registers.
    /// </summary>
    readonly object? m_sourceOrException;

    internal Promise(PromiseSource source, PromiseHandle handle) => (m_sourceOrException, Handle) = (source, handle);

    Promise(Exception exception) => m_sourceOrException = exception;

    /// <summary>The source that completes the promise; null if its outcome was known at once.</summary>
    public PromiseSource? Source => Handle.IsValid ? Unsafe.As<PromiseSource>(m_sourceOrException) : null;

    public PromiseHandle Handle { get; }

    /// <summary>The promise succeeded synchronously. Also true for the default value.</summary>
    public bool HasLocalResult => m_sourceOrException is null;

    /// <summary>The promise failed synchronously.</summary>
    public bool HasLocalException => LocalException is not null;

    public Exception? LocalException => Handle.IsValid ? null : Unsafe.As<Exception>(m_sourceOrException);

    /// <summary>Whether one more method could still wait for it.</summary>
    public bool IsAwaitable => Source is { } source && source.IsAwaitable(Handle);

    public static Promise Resolved() => default;

    public static Promise<T> Resolved<T>(T result) => result;

    public static Promise Failed(Exception exception) => new(exception);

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

    /// <summary>The same operation, seen as one with a result.</summary>
    public Promise<T> Convert<T>() => new(this, default!);

    /// <summary>Promises are equal if they name the same operation; all that carry their outcome themselves are equal.</summary>
    public bool Equals(Promise other) => Handle == other.Handle && ReferenceEquals(Source, other.Source);

    public override bool Equals(object? other) => other is Promise promise && Equals(promise);

    public override int GetHashCode() => Handle.GetHashCode();

    public static bool operator ==(Promise a, Promise b) => a.Equals(b);

    public static bool operator !=(Promise a, Promise b) => !a.Equals(b);
}
