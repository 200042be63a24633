namespace Foundation.WorkScheduling;

/// <summary>A unit of main-thread work that can be delayed, repeated and retried.</summary>
public sealed class Work(Func<Work, WorkStatus> action)
{
    /// <summary>Work that succeeds unless it throws.</summary>
    public Work(Action action) : this(_ =>
    {
        action();
        return WorkStatus.Success;
    })
    {
    }

    public string? Name { get; private set; }

    public Func<Work, WorkStatus> Action { get; } = action;

    public Action<Exception>? OnError { get; set; }

    public Action? OnComplete { get; set; }

    /// <summary>For callers that cancel the work. The manager never does.</summary>
    public Action? OnCancel { get; set; }

    /// <summary>How often it has been asked to run again.</summary>
    public int RunCount { get; internal set; }

    /// <summary>On the manager's clock.</summary>
    public double RunTime { get; internal set; }

    public WorkStatus Status { get; internal set; }

    /// <summary>What it means when the action throws.</summary>
    public WorkStatus ResultOnException { get; set; } = WorkStatus.Retry;

    /// <summary>Without one, work that asks to run again is dropped.</summary>
    public RetryPolicy? RetryPolicy { get; private set; }

    /// <summary>Runs the work again after it has ended, however it did.</summary>
    public RepeatPolicy? RepeatPolicy { get; set; }

    /// <summary>No second work of this name is taken while this one waits or runs.</summary>
    public bool Unique { get; private set; }

    public Work SetName(string name)
    {
        Name = name;
        return this;
    }

    public Work SetUnique(bool unique = true)
    {
        Unique = unique;
        return this;
    }

    public Work SetRetryPolicy(RetryPolicy retryPolicy)
    {
        RetryPolicy = retryPolicy;
        return this;
    }

    public Work AddCompleteCallback(Action callback)
    {
        OnComplete += callback;
        return this;
    }
}
