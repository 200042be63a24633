namespace DorvoBrumo.Backend;

/// <summary>Switches from the hub client's threads back to the main one.</summary>
static class SynchronizationContextExtensions
{
    public static void Post(this SynchronizationContext context, Action work) => context.Post(_ => work(), null);

    public static Task<T> RunAsync<T>(this SynchronizationContext context, Func<Task<T>> work)
    {
        var started = new TaskCompletionSource<Task<T>>(TaskCreationOptions.RunContinuationsAsynchronously);
        context.Post(() => started.SetResult(work()));
        return started.Task.Unwrap();
    }
}
