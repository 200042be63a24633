using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>
/// One call of an asynchronous method, as far as its result type doesn't matter. It lies in the method's state machine. A
/// method that ends without waiting needs neither a pooled entry nor a container; it gets both at its first wait.
/// </summary>
struct AsyncMethodRun
{
    Type m_stateMachineType;
    StateMachineContainer? m_container;
    PromiseHandle m_handle;

    public static MethodCompletionPromiseSource Source => PromiseSourceFactory.GetOrCreate<MethodCompletionPromiseSource>();

    /// <summary>The promise to hand out while the method waits.</summary>
    public readonly Promise Pending => new(Source, m_handle);

    /// <summary>Whether the method has waited; if it never has, it ends in front of its caller.</summary>
    public readonly bool HasWaited => m_container is not null;

    /// <summary>Runs the method up to its first wait, in a flow of its own.</summary>
    public void Start<TStateMachine>(ref TStateMachine stateMachine) where TStateMachine : IAsyncStateMachine
    {
        PromiseSource.CheckThread();
        m_stateMachineType = typeof(TStateMachine);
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
    }

    public void Suspend<TAwaiter, TStateMachine>(ref TAwaiter awaiter, ref TStateMachine stateMachine)
        where TAwaiter : INotifyCompletion where TStateMachine : IAsyncStateMachine
    {
        if (m_container is null)
        {
            var container = StateMachineContainer<TStateMachine>.Rent();
            m_container = container;
            m_handle = Source.AllocateMethod(StateMachineContainer<TStateMachine>.MethodName);
            // Last, as this run is a part of what is copied.
            container.StateMachine = stateMachine;
        }
        var suspended = m_container;
        suspended.Suspending();
        awaiter.OnCompleted(suspended.Continuation);
        suspended.Suspended();
    }

    /// <summary>Gives the container back, and with it the memory that this run lies in: touch no field afterwards.</summary>
    public PromiseHandle End()
    {
        var handle = m_handle;
        m_container!.Release();
        return handle;
    }

    public void Fail(Exception exception)
    {
        var name = AsyncMethodName.Of(m_stateMachineType);
        if (HasWaited) Source.FailMethod(End(), name, exception);
        else MethodCompletionPromiseSource.LogUnobserved("Non-awaited promise", name, exception);
    }
}
