/*
 * Wraps a plain callback so that a promise can resume it like a suspended method, in the flow that
 * was current at Rent.
 */
namespace Foundation.Promises;

/// <summary>A promise's continuation that isn't a promise method, such as a task method.</summary>
sealed class ContinuationContainer : StateMachineContainer
{
    static readonly Stack<ContinuationContainer> s_free = new();

    Action? m_continuation;

    public override string MethodName => "a task";

    public static ContinuationContainer Rent(Action continuation)
    {
        if (!s_free.TryPop(out var container)) container = new ContinuationContainer();
        container.m_continuation = continuation;
        // The callback already exists, so suspension begins and ends at once; Suspending still
        // records the flow.
        container.Suspending();
        container.Suspended();
        return container;
    }

    public override void Release()
    {
        base.Release();
        m_continuation = null;
        s_free.Push(this);
    }

    protected override void MoveNext()
    {
        // Copied first because Release clears the field; released before the call so that the
        // callback can rent this container again.
        var continuation = m_continuation!;
        Release();
        continuation();
    }
}
