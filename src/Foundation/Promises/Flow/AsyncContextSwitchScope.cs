namespace Foundation.Promises;

/// <summary>
/// While it lasts, code runs in the flow of a method that waits; what it writes there is found by the method when it goes on.
/// </summary>
public readonly struct AsyncContextSwitchScope : IDisposable
{
    readonly StateMachineHandle m_waiter;
    readonly AsyncFlowContext m_previousContext;

    internal AsyncContextSwitchScope(StateMachineHandle waiter)
    {
        m_waiter = waiter;
        m_previousContext = AsyncFlowContext.Current;
        AsyncFlowContext.Current = waiter.Container.Context;
    }

    public void Dispose()
    {
        m_waiter.Container.Context = AsyncFlowContext.Current;
        AsyncFlowContext.Current = m_previousContext;
    }
}
