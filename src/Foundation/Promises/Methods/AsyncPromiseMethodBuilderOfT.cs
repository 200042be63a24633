/*
 * Carries one call of an async method with a result, much as the builder without one does, but
 * also holds the value itself. A method that returns 5 without waiting hands its caller 5 straight
 * from m_result; one that waits hands over a converted pending promise, and its result goes
 * through m_run.
 */
using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>The compiler drives every <c>async Promise&lt;T&gt;</c> method through this.</summary>
public struct AsyncPromiseMethodBuilder<T>
{
    AsyncMethodRun m_run;
    bool m_hasResult;
    T m_result;

    /// <inheritdoc cref="AsyncPromiseMethodBuilder.Task"/>
    public readonly Promise<T> Task => m_hasResult ? m_result : m_run.Task.Convert<T>();

    public static AsyncPromiseMethodBuilder<T> Create() => default;

    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine =>
        m_run.Start(ref stateMachine);

    public void AwaitOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine =>
        m_run.Suspend(ref awaiter, ref stateMachine);

    public void AwaitUnsafeOnCompleted<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : ICriticalNotifyCompletion where TStateMachine : IAsyncStateMachine =>
        m_run.Suspend(ref awaiter, ref stateMachine);

    public void SetResult(T result)
    {
        // Both fields are written before Succeed, which for a method that has waited releases the
        // container and resets this builder's memory.
        m_hasResult = true;
        m_result = result;
        m_run.Succeed(result);
    }

    public void SetException(Exception exception) => m_run.Fail(exception);

    public readonly void SetStateMachine(IAsyncStateMachine stateMachine) { }
}
