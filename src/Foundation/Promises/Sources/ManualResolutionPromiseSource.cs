/*
 * Hands out promises that stay pending until they are resolved, failed, deleted or cancelled
 * through their token. Resolve and Fail first pass CanEnd, which stops the token watch and turns
 * away handles that are gone or completed. Holders then get the outcome; without any, the entry is
 * freed.
 */
using Engine.Loop;

namespace Foundation.Promises;

/// <summary>Promises that the code that made them completes by hand; see <see cref="Promise.Create"/>.</summary>
public sealed class ManualResolutionPromiseSource : PromiseSource<ManualResolutionPromiseSource.State>
{
    public readonly record struct State(CancellationTokenRegistration TokenRegistration);

    internal Promise Create(CancellationToken token)
    {
        if (token.IsCancellationRequested) return Promise.Failed(new OperationCanceledException("Promise was canceled.", token));
        var promise = AllocatePromise(default);
        if (token.CanBeCanceled) GetState(promise.Handle) = new State(Watch(token, promise.Handle));
        return promise;
    }

    internal void Resolve(PromiseHandle handle)
    {
        if (!CanEnd(handle)) return;
        // Preservations count too: with no awaiter but one preservation, the entry stays,
        // completed.
        if (GetAwaiterCount(handle) > 0) CompletePromise(handle);
        else DeletePromise(handle);
    }

    internal void Resolve<T>(PromiseHandle handle, T result, Action? resumeContextAction)
    {
        if (!CanEnd(handle)) return;
        var holders = GetAwaiterCount(handle);
        if (holders == 0)
        {
            DeletePromise(handle);
            return;
        }
        // Parked first, because CompletePromise resumes the waiters before it returns.
        PromiseResult<T>.Add(new Promise(this, handle), result, holders);
        CompletePromise(handle, resumeContextAction);
    }

    internal void Fail(PromiseHandle handle, Exception exception)
    {
        if (CanEnd(handle)) FailPromise(handle, exception);
    }

    CancellationTokenRegistration Watch(CancellationToken token, PromiseHandle handle) =>
        token.UnsafeRegister(_ => CancelOnMainThread(handle, token), null);

    void CancelOnMainThread(PromiseHandle handle, CancellationToken token)
    {
        // The token may be cancelled on another thread; the posted call checks again, as the
        // promise may have ended meanwhile.
        if (!MainThread.IsCurrent) MainThread.Post(() => CancelOnMainThread(handle, token));
        else if (!GetIsCompleted(handle)) CancelPromise(handle, token);
    }

    bool CanEnd(PromiseHandle handle)
    {
        if (!IsValid(handle)) return false;
        // Only after the validity check: a reused slot holds another promise's registration.
        GetState(handle).TokenRegistration.Unregister();
        if (!GetIsCompleted(handle)) return true;
        LogMisuse($"{handle} is already completed");
        return false;
    }
}
