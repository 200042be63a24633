/*
 * Carries one call of a result-less async method from start to outcome, leaving starting,
 * suspending and failing to m_run. Since this struct lives inside the method's state machine, the
 * first wait copies it into a container, and the caller's copy keeps the pending promise.
 */
using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>The compiler drives every <c>async Promise</c> method through this.</summary>
public struct AsyncPromiseMethodBuilder
{
    AsyncMethodRun m_run;
    bool m_hasResult;

    /// <summary>Read by the method's caller when the method first waits or has ended.</summary>
    public readonly Promise Task => m_hasResult ? Promise.Resolved() : m_run.Task;

    public static AsyncPromiseMethodBuilder Create() => default;

    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine =>
        m_run.Start(ref stateMachine);

    public void AwaitOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine =>
        m_run.Suspend(ref awaiter, ref stateMachine);

    public void AwaitUnsafeOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : ICriticalNotifyCompletion where TStateMachine : IAsyncStateMachine =>
        m_run.Suspend(ref awaiter, ref stateMachine);

    public void SetResult()
    {
        // Must come before Succeed: for a method that has waited, that call releases the container
        // and so resets the memory this builder occupies.
        m_hasResult = true;
        m_run.Succeed();
    }

    public void SetException(Exception exception) => m_run.Fail(exception);

    /// <summary>
    /// Nothing to attach, because Suspend stores the state machine by its own type in the
    /// container.
    /// </summary>
    public readonly void SetStateMachine(IAsyncStateMachine stateMachine) { }
}
