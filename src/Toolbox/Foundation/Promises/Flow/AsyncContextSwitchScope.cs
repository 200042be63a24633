namespace Foundation.Promises;

/// <summary>
/// A scope in which code runs in the async context of a suspended method; the method sees the values written there when it
/// resumes.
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
