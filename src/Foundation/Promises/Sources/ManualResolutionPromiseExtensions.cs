namespace Foundation.Promises;

/// <summary>
/// Completes promises made by <see cref="Promise.Create"/>. Waiting methods go on before the call returns. A promise that
/// nobody awaits loses its outcome; one that has ended already is left alone.
/// </summary>
public static class ManualResolutionPromiseExtensions
{
    public static void Resolve(this Promise promise) => SourceOf(promise.Source).Resolve(promise.Handle);

    /// <param name="resumeContextAction">Runs before each waiting method goes on, in that method's flow.</param>
    public static void Resolve<T>(this Promise<T> promise, T result, Action? resumeContextAction = null) =>
        SourceOf(promise.Source).Resolve(promise.Handle, result, resumeContextAction);

    public static void Fail(this Promise promise, Exception exception) =>
        SourceOf(promise.Source).Fail(promise.Handle, exception);

    public static void Fail<T>(this Promise<T> promise, Exception exception) =>
        SourceOf(promise.Source).Fail(promise.Handle, exception);

    /// <summary>Forgets the promise; methods that wait for it never go on.</summary>
    public static void Delete(this Promise promise) => SourceOf(promise.Source).DeletePromise(promise.Handle);

    /// <inheritdoc cref="Delete(Promise)"/>
    public static void Delete<T>(this Promise<T> promise) => SourceOf(promise.Source).DeletePromise(promise.Handle);

    /// <summary>For code that wants to leave a value in the flow of the method that waits for the promise.</summary>
    public static AsyncContextSwitchScope SwitchToAwaiterContext(this Promise promise) =>
        new(SourceOf(promise.Source).GetFirstWaiter(promise.Handle));

    static ManualResolutionPromiseSource SourceOf(PromiseSource? source) =>
        source as ManualResolutionPromiseSource
        ?? throw new InvalidOperationException("Promise source is not ManualResolutionPromiseSource");
}
