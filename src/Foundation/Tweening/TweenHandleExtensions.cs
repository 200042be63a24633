using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>Options for a tween that has just been started; the calls chain.</summary>
public static partial class TweenHandleExtensions
{
    /// <inheritdoc cref="TweenManager.SetOnCompleted"/>
    public static TweenHandle OnCompleted(
        this TweenHandle handle, in ContextParams contextParams, TweenCompletedDelegate onCompleted)
    {
        TweenManager.Instance.SetOnCompleted(handle, contextParams, onCompleted);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetOnKilled"/>
    public static TweenHandle OnKilled(this TweenHandle handle, in ContextParams contextParams, TweenCompletedDelegate onKilled)
    {
        TweenManager.Instance.SetOnKilled(handle, contextParams, onKilled);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetLoops"/>
    public static TweenHandle SetLoops(this TweenHandle handle, TweenLoopType loopType, int loopCount)
    {
        TweenManager.Instance.SetLoops(handle, loopType, loopCount);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetStartTime"/>
    public static TweenHandle SetStartTime(this TweenHandle handle, float startTime)
    {
        TweenManager.Instance.SetStartTime(handle, startTime);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetDelay"/>
    public static TweenHandle SetDelay(this TweenHandle handle, float delay)
    {
        TweenManager.Instance.SetDelay(handle, delay);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.BindLifetime"/>
    public static TweenHandle BindLifetime(this TweenHandle handle, EngineObject obj)
    {
        TweenManager.Instance.BindLifetime(handle, obj);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetCallerInfo"/>
    public static TweenHandle SetCallerInfo(this TweenHandle handle, string callerFilePath, int callerLineNumber)
    {
        TweenManager.Instance.SetCallerInfo(handle, callerFilePath, callerLineNumber);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.Kill"/>
    public static void Kill(this TweenHandle handle) => TweenManager.Instance.Kill(handle);

    /// <summary>Lets a looping tween complete at the end of its present play.</summary>
    public static void KillAfterLoop(this TweenHandle handle) => TweenManager.Instance.SetLoops(handle, TweenLoopType.None, 0);
}
