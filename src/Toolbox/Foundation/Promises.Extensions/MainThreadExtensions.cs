namespace Foundation.Promises.Extensions;

/// <summary>A second name for what promises do in any case: they resume on the main thread.</summary>
public static class MainThreadExtensions
{
    /// <inheritdoc cref="PromiseExtensions.ContinueWith(Promise, Action)"/>
    public static void ContinueWithOnMainThread(this Promise promise, Action? onCompleted) => promise.ContinueWith(onCompleted);

    /// <inheritdoc cref="PromiseExtensions.ContinueWith{T}(Promise{T}, Action{T})"/>
    public static void ContinueWithOnMainThread<T>(this Promise<T> promise, Action<T>? onCompleted) =>
        promise.ContinueWith(onCompleted);
}
