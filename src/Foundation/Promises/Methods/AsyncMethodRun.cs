using System.Runtime.CompilerServices;
using Engine.Loop;

namespace Foundation.Promises;

/// <summary>
/// The state of one call of an async method, apart from its result. It is stored in the method's state machine. A method that
/// ends without waiting needs neither a pooled promise nor a container; it gets both at its first wait.
/// </summary>
struct AsyncMethodRun
{
    StateMachineContainer? m_container;
    Exception? m_exception;
    PromiseHandle m_handle;

    /// <summary>What the caller gets when the method has begun to wait or has failed at once.</summary>
    public readonly Promise Task => m_exception is null ? new Promise(Source, m_handle) : Promise.Failed(m_exception);

    static MethodCompletionPromiseSource Source => PromiseSourceFactory.GetOrCreate<MethodCompletionPromiseSource>();

    /// <summary>Runs the method up to its first wait, in a flow of its own.</summary>
    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine
    {
        PromiseSource.CheckThread();
        var callersContext = AsyncFlowContext.Current;
        AsyncFlowContext.Current = AsyncFlowContext.CreateChild();
        try
        {
            stateMachine.MoveNext();
        }
        finally
        {
            AsyncFlowContext.Current = callersContext;
        }
        if (m_exception is not null && m_container is null)
            MethodCompletionPromiseSource.LogUnobserved(
                "Non-awaited promise", AsyncMethodName.Of(typeof(TStateMachine)), m_exception);
    }

    public void Suspend<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine
    {
        if (m_container is null)
        {
            var container = StateMachineContainer<TStateMachine>.Rent();
            m_container = container;
            m_handle = Source.AllocateMethod(container.MethodName);
            // Copied last, since this run is part of the state machine.
            container.StateMachine = stateMachine;
        }
        var suspended = m_container;
        suspended.Suspending();
        if (awaiter is IPromiseAwaiter) awaiter.OnCompleted(suspended.Continuation);
        else WaitOutside(ref awaiter, suspended.Continuation);
        suspended.Suspended();
    }

    public void Succeed()
    {
        if (m_container is not null) Source.Succeed(ReleaseContainer(m_container));
    }

    public void Succeed<T>(T result)
    {
        if (m_container is not null) Source.Succeed(ReleaseContainer(m_container), result);
    }

    public void Fail(Exception exception)
    {
        m_exception = exception;
        if (m_container is { } container) Source.FailMethod(ReleaseContainer(container), container.MethodName, exception);
    }

    /// <summary>
    /// A task resumes the method in the synchronization context that was current when it began to wait. That must be the main
    /// thread's, on any thread: a test runner has its own, and waits for what is posted there.
    /// </summary>
    static void WaitOutside<TAwaiter>(ref TAwaiter awaiter, Action continuation) where TAwaiter : INotifyCompletion
    {
        var context = SynchronizationContext.Current;
        SynchronizationContext.SetSynchronizationContext(MainThread.SynchronizationContext);
        try
        {
            awaiter.OnCompleted(continuation);
        }
        finally
        {
            SynchronizationContext.SetSynchronizationContext(context);
        }
    }

    /// <summary>Releasing the container also frees this run's memory: no field may be touched afterwards.</summary>
    readonly PromiseHandle ReleaseContainer(StateMachineContainer container)
    {
        var handle = m_handle;
        container.Release();
        return handle;
    }
}
