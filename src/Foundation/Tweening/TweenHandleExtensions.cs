/*
 * Configures a running tween through its handle, by passing each option on to the shared
 * TweenManager. The options return the handle they were given, so calls can be chained after the
 * one that starts the tween. The callback overloads with typed arguments pack the objects, the
 * callback and any unmanaged data into a ContextParams, and register it with an Unpack delegate
 * through the plain OnCompleted or OnKilled. At the end of the tween that delegate takes the slots
 * apart again and calls the typed callback, so both sides must keep the same slot order.
 */
using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>Options for a tween that has just been started; the calls chain.</summary>
public static class TweenHandleExtensions
{
    /// <inheritdoc cref="TweenManager.SetOnCompleted"/>
    public static TweenHandle OnCompleted(
        this TweenHandle handle, in ContextParams contextParams, TweenCompletedDelegate onCompleted)
    {
        // The context is stored along with the delegate and handed to it at the end, so a static
        // function can do without captured variables.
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
        // KillAfterLoop goes to the same manager method with no loop type and a count of 0, so it
        // replaces what was set here.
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
        // Ties the tween to an object other than its context, if need be; tweens from AnimateValue
        // have no such tie until this is called.
        TweenManager.Instance.BindLifetime(handle, obj);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.SetCallerInfo"/>
    public static TweenHandle SetCallerInfo(this TweenHandle handle, string callerFilePath, int callerLineNumber)
    {
        // The path and line are ordinary arguments here and aren't filled in by the compiler, so a
        // helper that starts tweens for others has to pass on the values it received itself.
        TweenManager.Instance.SetCallerInfo(handle, callerFilePath, callerLineNumber);
        return handle;
    }

    /// <inheritdoc cref="TweenManager.Kill"/>
    public static void Kill(this TweenHandle handle) => TweenManager.Instance.Kill(handle);

    /// <summary>Lets a looping tween complete at the end of its present play.</summary>
    public static void KillAfterLoop(this TweenHandle handle) => TweenManager.Instance.SetLoops(handle, TweenLoopType.None, 0);

    // Callbacks with context objects, so that they can be static functions. A tween takes one such callback of each kind: a
    // second one would be called with the objects of the first.

    public static TweenHandle OnCompleted<T1>(this TweenHandle handle, T1 context1, Action<T1> callback)
        where T1 : class? =>
        handle.OnCompleted(new ContextParams(context1, callback), Calls<T1>.Unpack);

    /// <summary>
    /// Needs the in on extraData: constraints aren't part of a signature, so without it this would
    /// clash with the overload that takes two objects. The data is stored unboxed as raw data
    /// instead of in an object slot.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2>(this TweenHandle handle, T1 context1, in T2 extraData, Action<T1, T2> callback)
        where T1 : class? where T2 : unmanaged =>
        handle.OnCompleted(With(new ContextParams(context1, callback), extraData), CallsWithData<T1, T2>.Unpack);

    /// <summary>
    /// Both arguments are reference types and take the first two slots, which moves the callback to
    /// Context3.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2>(this TweenHandle handle, T1 context1, T2 context2, Action<T1, T2> callback)
        where T1 : class? where T2 : class? =>
        handle.OnCompleted(new ContextParams(context1, context2, callback), Calls<T1, T2>.Unpack);

    /// <summary>
    /// Here With adds the data after the objects and the callback are in place, and the callback
    /// stays in Context3.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2, T3>(
        this TweenHandle handle, T1 context1, T2 context2, in T3 extraData, Action<T1, T2, T3> callback)
        where T1 : class? where T2 : class? where T3 : unmanaged =>
        handle.OnCompleted(With(new ContextParams(context1, context2, callback), extraData), CallsWithData<T1, T2, T3>.Unpack);

    /// <summary>
    /// The largest form: the callback lands in Context4, behind three objects. An overload with
    /// more arguments would need its own unpacking class too.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2, T3, T4>(
        this TweenHandle handle, T1 context1, T2 context2, T3 context3, in T4 extraData, Action<T1, T2, T3, T4> callback)
        where T1 : class? where T2 : class? where T3 : class? where T4 : unmanaged =>
        handle.OnCompleted(
            With(new ContextParams(context1, context2, context3, callback), extraData), CallsWithData<T1, T2, T3, T4>.Unpack);

    /// <summary>
    /// The TweenCompletedDelegate passed as the second argument makes this call the plain OnKilled
    /// and not itself.
    /// </summary>
    public static TweenHandle OnKilled<T1>(this TweenHandle handle, T1 context1, Action<T1> callback)
        where T1 : class? =>
        handle.OnKilled(new ContextParams(context1, callback), Calls<T1>.Unpack);

    public static TweenHandle OnKilled<T1, T2>(this TweenHandle handle, T1 context1, T2 context2, Action<T1, T2> callback)
        where T1 : class? where T2 : class? =>
        handle.OnKilled(new ContextParams(context1, context2, callback), Calls<T1, T2>.Unpack);

    /// <summary>
    /// The unpacking class is shared with the OnCompleted overload of the same shape, so a change
    /// to its slots affects both.
    /// </summary>
    public static TweenHandle OnKilled<T1, T2, T3>(
        this TweenHandle handle, T1 context1, T2 context2, in T3 extraData, Action<T1, T2, T3> callback)
        where T1 : class? where T2 : class? where T3 : unmanaged =>
        handle.OnKilled(With(new ContextParams(context1, context2, callback), extraData), CallsWithData<T1, T2, T3>.Unpack);

    public static TweenHandle OnKilled<T1, T2, T3, T4>(
        this TweenHandle handle, T1 context1, T2 context2, T3 context3, in T4 extraData, Action<T1, T2, T3, T4> callback)
        where T1 : class? where T2 : class? where T3 : class? where T4 : unmanaged =>
        handle.OnKilled(
            With(new ContextParams(context1, context2, context3, callback), extraData), CallsWithData<T1, T2, T3, T4>.Unpack);

    /// <summary>
    /// Hands back the context with the data in it, which lets the overloads remain single
    /// expressions.
    /// </summary>
    static ContextParams With<T>(ContextParams context, in T extraData) where T : unmanaged
    {
        context.SetRawData(extraData);
        return context;
    }

    // One function for each combination of types unpacks the context objects; the callback is stored in the slot after them.

    static class Calls<T1>
    {
        /// <summary>
        /// Created once for each T1 and then reused. The cast to Action&lt;T1&gt; succeeds because
        /// the overload that stored the callback used the same T1.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack = static (in c) => ((Action<T1>)c.Context2!)((T1)c.Context1!);
    }

    static class Calls<T1, T2>
    {
        /// <summary>
        /// The callback comes from Context3 because two objects precede it; reading another slot
        /// would make the cast fail when the tween ends, not when the callback is registered.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, T2>)c.Context3!)((T1)c.Context1!, (T2)c.Context2!);
    }

    static class CallsWithData<T1, TData> where TData : unmanaged
    {
        /// <summary>
        /// Reads the callback from Context2, as the data takes no slot, and reads the data as the
        /// very type With wrote.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, TData>)c.Context2!)((T1)c.Context1!, c.GetRawData<TData>());
    }

    static class CallsWithData<T1, T2, TData> where TData : unmanaged
    {
        /// <summary>
        /// Has the slots of Calls&lt;T1, T2&gt; and passes the raw data as the last argument.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, T2, TData>)c.Context3!)((T1)c.Context1!, (T2)c.Context2!, c.GetRawData<TData>());
    }

    static class CallsWithData<T1, T2, T3, TData> where TData : unmanaged
    {
        /// <summary>
        /// Casts the objects in the order in which they were packed; two of the same type that were
        /// swapped would go unnoticed by the casts.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack = static (in c) =>
            ((Action<T1, T2, T3, TData>)c.Context4!)((T1)c.Context1!, (T2)c.Context2!, (T3)c.Context3!, c.GetRawData<TData>());
    }
}

/// <summary>Called when a tween ends.</summary>
public delegate void TweenCompletedDelegate(in ContextParams context);
