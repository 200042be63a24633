namespace Foundation.Promises;

/// <summary>Awaits a promise that the caller already holds, so that it doesn't matter when it ended.</summary>
readonly struct HeldPromise(Promise promise) : IPromiseAwaiter
{
    public bool IsCompleted => promise.IsCompleted;

    public HeldPromise GetAwaiter() => this;

    public void GetResult() => promise.TakeOutcome();

    public void OnCompleted(Action continuation) => promise.Wait(continuation);

    public void UnsafeOnCompleted(Action continuation) => promise.Wait(continuation);
}
