using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>A <see cref="Promise"/> with a result. A plain value converts to a promise that is already resolved.</summary>
[AsyncMethodBuilder(typeof(AsyncPromiseMethodBuilder<>))]
public readonly struct Promise<T>
{
    internal Promise(Promise untyped, T localResult)
    {
        Untyped = untyped;
        LocalResult = localResult;
        HasLocalResult = untyped.HasLocalResult;
    }

    internal Promise Untyped { get; }

    public PromiseSource? Source => Untyped.Source;

    public PromiseHandle Handle => Untyped.Handle;

    /// <summary>False for the default value: it was never given a result, and awaiting it fails.</summary>
    public bool HasLocalResult { get; }

    /// <summary>Means something only while <see cref="HasLocalResult"/> is set.</summary>
    public T LocalResult { get; }

    public bool HasLocalException => Untyped.HasLocalException;

    public Exception? LocalException => Untyped.LocalException;

    public bool IsAwaitable => Untyped.IsAwaitable;

    /// <inheritdoc cref="Promise.Create"/>
    public static Promise<T> Create(CancellationToken token = default) => Promise.Create(token).Convert<T>();

    public PromiseAwaiter<T> GetAwaiter() => new(this);

    public static implicit operator Promise<T>(T result) => new(default, result);

    /// <summary>The same operation without its result.</summary>
    public static implicit operator Promise(Promise<T> promise) => promise.Untyped;
}
