using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>A <see cref="Promise"/> with a result. A plain value converts to a promise that is already resolved.</summary>
[AsyncMethodBuilder(typeof(AsyncPromiseMethodBuilder<>))]
public readonly struct Promise<T>
{
    internal Promise(PromiseSource source, PromiseHandle handle)
    {
        Source = source;
        Handle = handle;
        LocalResult = default!;
    }

    public PromiseSource? Source { get; internal init; }

    public PromiseHandle Handle { get; internal init; }

    public bool HasLocalResult { get; internal init; }

    /// <summary>Means something only while <see cref="HasLocalResult"/> is set.</summary>
    public T LocalResult { get; internal init; }

    public Exception? LocalException { get; internal init; }

    public bool HasLocalException => LocalException is not null;

    public bool IsAwaitable => Source is not null && Source.IsAwaitable(Handle);

    /// <inheritdoc cref="Promise.Create"/>
    public static Promise<T> Create(CancellationToken token = default) => Promise.Create(token).Convert<T>();

    public PromiseAwaiter<T> GetAwaiter() => new(this);

    public static implicit operator Promise<T>(T result) => new() { HasLocalResult = true, LocalResult = result };

    /// <summary>The same operation without its result; a failure stays a failure.</summary>
    public static implicit operator Promise(Promise<T> promise) => new()
    {
        Source = promise.Source,
        Handle = promise.Handle,
        HasLocalResult = promise.HasLocalResult,
        LocalException = promise.LocalException,
        TypedResults = PromiseResult<T>.Store,
    };
}
