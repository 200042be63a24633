/*
 * Keeps queued work in one list and takes each entry through its states, one pass per frame.
 * OnUpdate moves the clock on; OnLateUpdate hands the entries to Advance, which executes work that
 * is due, drops pending work that has timed out, and leaves the rest to Finish. Finish goes by the
 * status: success and failure remove the work and call back, a retry gives it a new run time in
 * the same list. Remove is the only way out of the list, and also where repeating work is queued
 * again.
 */
using Engine.Logging;
using Engine.Objects;
using Foundation.Timing;

namespace Foundation.WorkScheduling;

/// <summary>
/// Runs <see cref="Work"/> at its time and again when it fails, late in the frame. Its clock advances by at most 40 ms per frame,
/// so work is put off while the game stutters.
/// </summary>
public sealed class WorkManager : Service<WorkManager>
{
    const float LongestFrame = 0.04f;

    readonly List<Work> m_works = new(32);
    double m_now;

    /// <summary>How long pending work may run without reporting its end.</summary>
    [Authored] float m_pendingTimeoutSeconds = 30;

    /// <summary>Returns the queued work: this one, or an existing one of the same name.</summary>
    public Work Enqueue(Work work, TimeSpan delay = default)
    {
        // Only the new work has to be unique for this check; the queued one of the same name need
        // not be.
        if (work.Unique && !string.IsNullOrEmpty(work.Name) && m_works.Find(other => other.Name == work.Name) is { } known)
        {
            Log.Message($"WorkManager: Work {work.Name} already exists, skipping.");
            return known;
        }

        // Repeating work comes back with the status of its last run, which would end it again in
        // the next pass.
        work.Status = WorkStatus.None;
        work.RunTime = m_now + delay.TotalSeconds;
        m_works.Add(work);
        return work;
    }

    /// <summary>
    /// Only notes the status. Finish acts on it in the next pass, or right after the action if that
    /// reports during its own call and returns Pending.
    /// </summary>
    public void UpdateWorkStatus(Work work, WorkStatus status) => work.Status = status;

    public WorkStatus GetWorkStatus(Work work) => work.Status;

    public override void OnCreate()
    {
        base.OnCreate();
        m_now = 0;
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_now += Math.Clamp(TimeUtility.UnscaledDeltaTime, 0, LongestFrame);
    }

    public override void OnLateUpdate()
    {
        base.OnLateUpdate();

        // Work that is added during the pass runs in the next frame.
        for (int i = m_works.Count - 1; i >= 0; i--) Advance(m_works[i]);
    }

    void Advance(Work work)
    {
        if (work.Status == WorkStatus.None && work.RunTime <= m_now) Execute(work);
        else if (work.Status == WorkStatus.Pending && m_now - work.RunTime > m_pendingTimeoutSeconds)
        {
            // The timeout counts from the time the work was due, and brings neither OnError nor a
            // retry.
            Log.Error($"WorkManager.UpdateWork: Pending work {work.Name} timed out after {m_pendingTimeoutSeconds} seconds.");
            Remove(work);
        }
        else Finish(work, work.Status == WorkStatus.Fail ? new InvalidOperationException($"Work {work.Name} failed.") : null);
    }

    void Execute(Work work)
    {
        // Set before the call, so that a status the action reports meanwhile shows as a change. It
        // is kept if the action returns Pending; any other result overwrites it.
        work.Status = WorkStatus.Pending;
        var (result, failure) = Call(work);
        if (result != WorkStatus.Pending) work.Status = result;
        else if (work.Status != WorkStatus.Pending)
            Log.Message($"Work status changed from Pending to {work.Status} before work returned.");
        if (work.Status == WorkStatus.None)
        {
            Log.Exception(new CallbackException(
                "WorkManager.ExecuteWork failed", new InvalidOperationException($"Unknown WorkResult: {result}")));
        }
        if (work.Status == WorkStatus.Retry) Log.Message($"WorkManager: Work {work.Name} requested retry.");
        Finish(work, failure);
    }

    static (WorkStatus Result, Exception? Failure) Call(Work work)
    {
        try
        {
            return (work.Action(work), null);
        }
        catch (Exception e)
        {
            // Caught so that one throwing work doesn't end the pass for the others. OnError gets
            // the exception only if ResultOnException is Fail.
            Log.Exception(new CallbackException("WorkManager.ExecuteWorkInternal failed", e));
            return (work.ResultOnException, e);
        }
    }

    /// <summary>Does nothing for work that still waits.</summary>
    void Finish(Work work, Exception? failure)
    {
        if (work.Status == WorkStatus.Success) Succeed(work);
        else if (work.Status == WorkStatus.Fail) Fail(work, failure);
        else if (work.Status == WorkStatus.Retry) Retry(work);
    }

    void Succeed(Work work)
    {
        Remove(work);
        try { work.OnComplete?.Invoke(); }
        catch (Exception e) { Log.Exception(new CallbackException($"WorkManager: Work {work.Name} OnComplete failed", e)); }
    }

    void Fail(Work work, Exception? failure)
    {
        Log.Error($"WorkManager: Work {work.Name} failed.\n{failure}");
        Remove(work);
        string message = failure == null ? $"Work {work.Name} failed, no exceptions." : $"Work {work.Name} failed.";
        try { work.OnError?.Invoke(new InvalidOperationException(message, failure)); }
        catch (Exception e) { Log.Exception(new CallbackException($"WorkManager: Work {work.Name} OnError failed", e)); }
    }

    void Retry(Work work)
    {
        if (work.RetryPolicy == null)
        {
            Log.Message($"Removing work {work.Name} since no retry policy is defined.");
            Remove(work);
            return;
        }

        // Counted before the policy is asked: with MaxRetries 3, counts 1 and 2 get a new time and
        // 3 is refused, so the work runs three times in all.
        work.RunCount++;
        if (work.RetryPolicy.GetNextRunTime(work, m_now, out double next))
        {
            Log.Message($"Work {work.Name} is scheduled to retry after {next - m_now} seconds.");
            (work.Status, work.RunTime) = (WorkStatus.None, next);
        }
        else
        {
            Log.Message("WorkManager.ExecuteWorkInternal: RetryPolicy requested cancel of work.");
            Remove(work);
        }
    }

    void Remove(Work work)
    {
        // The work has to leave the list first, or Enqueue would find unique work by its own name
        // and not queue it again.
        if (!m_works.Remove(work)) Log.Exception(new InvalidOperationException($"Work {work.Name} was not found in Works list."));
        if (work.RepeatPolicy != null && work.RepeatPolicy.ShouldRepeat()) Enqueue(work, work.RepeatPolicy.Interval);
    }
}

public enum WorkStatus
{
    /// <summary>Waits for its time.</summary>
    None = 0,
    Success = 1,
    Fail = 2,
    Retry = 3,

    /// <summary>Continues asynchronously and reports its end with <see cref="WorkManager.UpdateWorkStatus"/>.</summary>
    Pending = 4,
}
