using System.Collections;
using Engine.Objects;

namespace Engine.Loop;

/// <summary>A coroutine. It ends with its last step, when stopped, or when its owner is deactivated.</summary>
public sealed class Routine : IOperation
{
    readonly Stack<IEnumerator> m_steps = new();
    int m_steppedInFrame;

    internal Routine(IEnumerator steps, Component? owner)
    {
        m_steps.Push(steps);
        Owner = owner;
    }

    public bool IsDone { get; private set; }

    /// <summary>What the routine waits for; none means the next frame.</summary>
    internal object? WaitsFor { get; private set; }

    internal Component? Owner { get; }

    public void Stop()
    {
        IsDone = true;
        m_steps.Clear();
    }

    internal bool WaitIsOver => WaitsFor switch
    {
        Wait wait => wait.IsOver,
        IOperation operation => operation.IsDone,
        _ => m_steppedInFrame != Time.Frame,
    };

    /// <summary>Runs up to the next wait.</summary>
    internal void Step()
    {
        m_steppedInFrame = Time.Frame;
        while (!IsDone)
        {
            var steps = m_steps.Peek();
            if (!steps.MoveNext())
            {
                if (IsDone) return;
                m_steps.Pop();
                if (m_steps.Count == 0) IsDone = true;
                continue;
            }

            if (IsDone) return;
            if (steps.Current is IEnumerator nested)
            {
                m_steps.Push(nested);
                continue;
            }

            WaitsFor = steps.Current;
            return;
        }
    }
}
