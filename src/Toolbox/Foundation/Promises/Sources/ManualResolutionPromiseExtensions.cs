namespace Foundation.Promises;

/// <summary>
/// Completes promises made by <see cref="Promise.Create"/>. Awaiters resume before the call returns. A promise that nobody awaits
/// loses its outcome; one that has ended already, also by its token, is left alone.
/// </summary>
public static class ManualResolutionPromiseExtensions
{
    public static void Resolve(this Promise promise) => SourceOf(promise)?.Resolve(promise.Handle);

    /// <param name="resumeContextAction">Runs before each waiting method resumes, in that method's flow.</param>
    public static void Resolve<T>(this Promise<T> promise, T result, Action? resumeContextAction = null) =>
        SourceOf(promise)?.Resolve(promise.Handle, result, resumeContextAction);

    public static void Fail(this Promise promise, Exception exception) => SourceOf(promise)?.Fail(promise.Handle, exception);

    public static void Fail<T>(this Promise<T> promise, Exception exception) => ((Promise)promise).Fail(exception);

    /// <summary>Forgets the promise; methods that wait for it never resume.</summary>
    public static void Delete(this Promise promise) => SourceOf(promise)?.DeletePromise(promise.Handle);

    /// <inheritdoc cref="Delete(Promise)"/>
    public static void Delete<T>(this Promise<T> promise) => ((Promise)promise).Delete();

    /// <summary>For code that wants to leave a value in the flow of the method that waits for the promise.</summary>
    public static AsyncContextSwitchScope SwitchToAwaiterContext(this Promise promise) =>
        new(SourceOf(promise)?.GetFirstWaiter(promise.Handle) ?? throw new InvalidOperationException(
            "Promise is invalid, cannot switch to awaiter context."));

    /// <summary>Null for a promise whose token was cancelled before it was made.</summary>
    static ManualResolutionPromiseSource? SourceOf(Promise promise) =>
        promise.HasLocalException ? null
        : promise.Source as ManualResolutionPromiseSource
          ?? throw new InvalidOperationException("Promise source is not ManualResolutionPromiseSource");
}
