using System.Runtime.ExceptionServices;

namespace Foundation.Promises;

/// <summary>The operations that the awaiters are built on.</summary>
public readonly partial struct Promise
{
    /// <summary>True once there is an outcome to take, or the promise no longer exists.</summary>
    internal bool IsCompleted => Source is not { } source || source.GetIsCompleted(Handle);

    /// <summary>Whether a method is suspended on it.</summary>
    internal bool IsAwaited => Source is { } source && source.HasWaiter(Handle);

    /// <summary>Makes the caller a holder of the promise, until <see cref="TakeOutcome"/> or <see cref="ReleaseHold"/>.</summary>
    /// <returns>Whether it has completed.</returns>
    internal bool Hold() => Source is not { } source || source.AddHolder(Handle);

    /// <summary>Ends the hold without an outcome.</summary>
    internal void ReleaseHold()
    {
        if (Source is { } source && source.IsValid(Handle)) source.PassOverResult(Handle);
    }

    internal void Wait(Action continuation)
    {
        var waiter = continuation.Target as StateMachineContainer ?? ContinuationContainer.Rent(continuation);
        Source!.RegisterStateMachine(Handle, waiter.Handle);
    }

    /// <summary>Ends the hold; throws if the promise has failed.</summary>
    internal void TakeOutcome()
    {
        ThrowFailure();
        if (Source is not { } source) return;
        if (source.IsValid(Handle)) source.PassOverResult(Handle);
        else if (!source.HasNoOutcome) Log.Exception(TooLate());
    }

    /// <inheritdoc cref="TakeOutcome()"/>
    internal T TakeOutcome<T>()
    {
        ThrowFailure();
        if (Source is not { } source)
            throw new InvalidPromiseException(
                $"Cannot get result of invalid promise of type {typeof(T).Name} with handle {Handle}. "
                + "Source: null. PromiseHandle is invalid and no local result available.");
        if (!source.IsValid(Handle)) throw TooLate($" of type {typeof(T).Name}");
        var result = PromiseResult<T>.Consume(this);
        source.DecrementAwaiterCount(Handle);
        return result;
    }

    void ThrowFailure()
    {
        if (LocalException is { } localException) ExceptionDispatchInfo.Throw(localException);
        if (PromiseExceptions.Count == 0 || !PromiseExceptions.TryConsume(this, out var exception)) return;
        ReleaseHold();
        ExceptionDispatchInfo.Throw(exception);
    }

    /// <summary>The promise had ended, and been forgotten, before it was awaited.</summary>
    Exception TooLate(string type = "") => new InvalidPromiseException(
        $"Cannot await invalid promise{type} with handle {Handle}. Source: {Source!.GetType().Name}").SetSilent();
}
