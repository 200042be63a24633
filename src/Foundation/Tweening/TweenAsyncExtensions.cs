namespace Foundation.Tweening;

/// <summary>Lets a tween be awaited. The wait ends a frame after the tween did, whether it completed or was killed.</summary>
public static class TweenAsyncExtensions
{
    public static Promise ToPromise(this TweenHandle handle) => handle.IsValid
        ? PromiseSourceFactory.GetOrCreate<WaitConditionPromiseSource<TweenHandle>>()
            .AllocatePromise(new(handle, static h => !h.IsValid, default))
        : Promise.Resolved();

    public static PromiseAwaiter GetAwaiter(this TweenHandle handle) => handle.ToPromise().GetAwaiter();
}
