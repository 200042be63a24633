/*
 * Pools the suspended state machines of one async method; being static in a generic class, the
 * free list and the usage counts are separate for each state machine type.
 */
using System.Runtime.CompilerServices;

namespace Foundation.Promises;

/// <summary>The containers of one asynchronous method.</summary>
sealed class StateMachineContainer<TStateMachine> : StateMachineContainer where TStateMachine : IAsyncStateMachine
{
    static readonly StateMachineUsage s_usage = new(typeof(TStateMachine));

    static StateMachineContainer<TStateMachine>? s_free;

    public TStateMachine StateMachine = default!;

    StateMachineContainer<TStateMachine>? m_nextFree;

    public override string MethodName => s_usage.MethodName;

    public static StateMachineContainer<TStateMachine> Rent()
    {
        s_usage.Waiting++;
        var container = s_free;
        if (container is null)
        {
            // Grows only when no container is free, so it equals the peak: after three
            // simultaneous waits it stays 3 while Waiting falls to 0.
            s_usage.Capacity++;
            return new StateMachineContainer<TStateMachine>();
        }
        s_free = container.m_nextFree;
        container.m_nextFree = null;
        return container;
    }

    public override void Release()
    {
        base.Release();
        // Lets go of whatever the method's locals referenced while the container lies in the pool.
        StateMachine = default!;
        m_nextFree = s_free;
        s_free = this;
        s_usage.Waiting--;
    }

    protected override void MoveNext() => StateMachine.MoveNext();
}
