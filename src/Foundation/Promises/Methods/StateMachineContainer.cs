using Engine.Loop;

namespace Foundation.Promises;

/// <summary>
/// Keeps a suspended asynchronous method from its first wait to its end. Containers are pooled by method, so that waiting
/// allocates nothing once the pool has reached the method's peak concurrency.
/// </summary>
abstract class StateMachineContainer
{
    static int s_life;

    AsyncFlowContext m_context;
    int m_life;
    int m_version;
    bool m_isSuspending;

    protected StateMachineContainer() => Continuation = ContinueFromOutside;

    public abstract string MethodName { get; }

    /// <summary>
    /// The continuation for awaiters other than promises. Promises recognise it and resume the method directly.
    /// </summary>
    public Action Continuation { get; }

    /// <summary>The flow in which the method resumes.</summary>
    public ref AsyncFlowContext Context => ref m_context;

    public StateMachineHandle Handle => new(this, m_version);

    /// <summary>For a fresh start: methods that still wait for a task or the like never resume.</summary>
    public static void EndLife() => s_life++;

    public void Suspending()
    {
        m_life = s_life;
        m_context = AsyncFlowContext.Current;
        m_isSuspending = true;
    }

    public void Suspended() => m_isSuspending = false;

    public void Resume(int version, Action? resumeContextAction)
    {
        if (version != m_version) throw new InvalidOperationException($"Invalid state machine handle: {MethodName} {version}");
        m_version++;
        var previous = AsyncFlowContext.Current;
        AsyncFlowContext.Current = m_context;
        try
        {
            if (resumeContextAction is not null) Prepare(resumeContextAction);
            MoveNext();
        }
        finally
        {
            AsyncFlowContext.Current = previous;
        }
    }

    public void Drop(int version)
    {
        if (version == m_version) Release();
        else Log.Exception(new InvalidOperationException($"Failed to unregister state machine {MethodName} {version}"));
    }

    /// <summary>Forgets the method and returns to the pool.</summary>
    public virtual void Release()
    {
        m_version++;
        m_context = default;
        m_isSuspending = false;
    }

    protected abstract void MoveNext();

    void Prepare(Action resumeContextAction)
    {
        try
        {
            resumeContextAction();
        }
        catch (Exception exception)
        {
            Log.Exception(new PromiseException(
                $"State machine {MethodName} failed to invoke resume context callback.", exception));
        }
    }

    /// <summary>Something that isn't a promise completed, on whatever thread; the method resumes on the main thread.</summary>
    void ContinueFromOutside()
    {
        if (m_life != s_life) return;
        // Called before the method has finished suspending, it must wait until that is done.
        if (MainThread.IsCurrent && !m_isSuspending) Resume(m_version, null);
        else MainThread.Post(Continuation);
    }
}

/// <summary>One suspension of an asynchronous method; valid for one resumption.</summary>
readonly record struct StateMachineHandle(StateMachineContainer Container, int Version)
{
    public void Resume(Action? resumeContextAction) => Container.Resume(Version, resumeContextAction);

    /// <summary>The method will never resume.</summary>
    public void Drop() => Container.Drop(Version);
}
