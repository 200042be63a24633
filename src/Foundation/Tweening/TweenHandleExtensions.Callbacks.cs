/*
 * Adapts typed callbacks to the single TweenCompletedDelegate that a tween can hold. A public
 * overload packs its context objects, the callback and any unmanaged data into one ContextParams
 * and registers it together with a matching Unpack delegate. When the tween ends that way, Unpack
 * casts the slots back and calls the callback. Packing and unpacking must therefore agree on the
 * slot order and on the types.
 */
namespace Foundation.Tweening;

/// <summary>
/// Callbacks with context objects, so that they can be static functions. A tween takes one such callback of each kind: a second
/// one would be called with the objects of the first.
/// </summary>
public static partial class TweenHandleExtensions
{
    /// <summary>
    /// The object goes into the first slot and the callback into the second, where
    /// Calls&lt;T1&gt;.Unpack looks for it. A null object is allowed and reaches the callback as
    /// null.
    /// </summary>
    public static TweenHandle OnCompleted<T1>(this TweenHandle handle, T1 context1, Action<T1> callback)
        where T1 : class? =>
        handle.OnCompleted(new ContextParams(context1, callback), Calls<T1>.Unpack);

    /// <summary>
    /// The in on extraData sets this signature apart from the overload with two objects, because
    /// constraints alone don't distinguish overloads.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2>(this TweenHandle handle, T1 context1, in T2 extraData, Action<T1, T2> callback)
        where T1 : class? where T2 : unmanaged =>
        handle.OnCompleted(With(new ContextParams(context1, callback), extraData), CallsWithData<T1, T2>.Unpack);

    public static TweenHandle OnCompleted<T1, T2>(this TweenHandle handle, T1 context1, T2 context2, Action<T1, T2> callback)
        where T1 : class? where T2 : class? =>
        handle.OnCompleted(new ContextParams(context1, context2, callback), Calls<T1, T2>.Unpack);

    /// <summary>
    /// The data takes no slot, so the callback sits in the third, right after the two objects.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2, T3>(
        this TweenHandle handle, T1 context1, T2 context2, in T3 extraData, Action<T1, T2, T3> callback)
        where T1 : class? where T2 : class? where T3 : unmanaged =>
        handle.OnCompleted(With(new ContextParams(context1, context2, callback), extraData), CallsWithData<T1, T2, T3>.Unpack);

    /// <summary>
    /// Three objects and the callback use the slots up to Context4; the fourth argument has to be
    /// unmanaged and goes into the raw data.
    /// </summary>
    public static TweenHandle OnCompleted<T1, T2, T3, T4>(
        this TweenHandle handle, T1 context1, T2 context2, T3 context3, in T4 extraData, Action<T1, T2, T3, T4> callback)
        where T1 : class? where T2 : class? where T3 : class? where T4 : unmanaged =>
        handle.OnCompleted(
            With(new ContextParams(context1, context2, context3, callback), extraData), CallsWithData<T1, T2, T3, T4>.Unpack);

    /// <summary>
    /// Uses the same unpacking delegate as OnCompleted, since both kinds of callback have the same
    /// form.
    /// </summary>
    public static TweenHandle OnKilled<T1>(this TweenHandle handle, T1 context1, Action<T1> callback)
        where T1 : class? =>
        handle.OnKilled(new ContextParams(context1, callback), Calls<T1>.Unpack);

    public static TweenHandle OnKilled<T1, T2>(this TweenHandle handle, T1 context1, T2 context2, Action<T1, T2> callback)
        where T1 : class? where T2 : class? =>
        handle.OnKilled(new ContextParams(context1, context2, callback), Calls<T1, T2>.Unpack);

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
    /// Returns the context so that storing the data and registering the callback fit into one
    /// expression.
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
        /// A static field of a generic class exists once for each set of type arguments, so
        /// registering another callback of the same types reuses this delegate.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack = static (in c) => ((Action<T1>)c.Context2!)((T1)c.Context1!);
    }

    static class Calls<T1, T2>
    {
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, T2>)c.Context3!)((T1)c.Context1!, (T2)c.Context2!);
    }

    static class CallsWithData<T1, TData> where TData : unmanaged
    {
        /// <summary>
        /// TData must be the type that With stored, which holds because both come from the type
        /// arguments of one call.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, TData>)c.Context2!)((T1)c.Context1!, c.GetRawData<TData>());
    }

    static class CallsWithData<T1, T2, TData> where TData : unmanaged
    {
        public static readonly TweenCompletedDelegate Unpack =
            static (in c) => ((Action<T1, T2, TData>)c.Context3!)((T1)c.Context1!, (T2)c.Context2!, c.GetRawData<TData>());
    }

    static class CallsWithData<T1, T2, T3, TData> where TData : unmanaged
    {
        /// <summary>
        /// The casts follow the order of the ContextParams constructor call in the overloads with
        /// three objects.
        /// </summary>
        public static readonly TweenCompletedDelegate Unpack = static (in c) =>
            ((Action<T1, T2, T3, TData>)c.Context4!)((T1)c.Context1!, (T2)c.Context2!, (T3)c.Context3!, c.GetRawData<TData>());
    }
}
