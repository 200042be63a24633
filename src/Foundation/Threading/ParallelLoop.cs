namespace Foundation;

/// <summary>
/// A loop over an array that idle cores begin while the main thread does other things. When the main thread needs the result,
/// it does whatever is left itself, so it never waits for a busy pool. Running the loop again allocates nothing.
/// </summary>
public abstract class ParallelLoop(int batchSize) : IThreadPoolWorkItem
{
    /// <summary>With fewer batches, waking another core costs more than it saves.</summary>
    const int BatchesPerHelper = 8;

    // Batch numbers continue across runs: a worker that comes late finds nothing to do, or helps the next run.
    long m_begin;
    long m_next;
    long m_end;
    long m_done;
    int m_count;

    public void Complete()
    {
        RunBatches();
        var wait = new SpinWait();
        while (Volatile.Read(ref m_done) < m_end) wait.SpinOnce(sleep1Threshold: -1);
    }

    void IThreadPoolWorkItem.Execute() => RunBatches();

    /// <summary>The last run must be complete. Nothing the loop touches may be changed from here until this one is.</summary>
    protected void Schedule(int count)
    {
        m_count = count;
        m_begin = m_end;
        Volatile.Write(ref m_end, m_begin + (count + batchSize - 1) / batchSize);

        long helpers = Math.Min(Environment.ProcessorCount - 1, (m_end - m_begin) / BatchesPerHelper);
        for (int i = 0; i < helpers; i++) ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    /// <summary>Processes a range of items. It must not throw.</summary>
    protected abstract void Run(Range items);

    void RunBatches()
    {
        while (true)
        {
            long batch = Volatile.Read(ref m_next);
            if (batch >= Volatile.Read(ref m_end)) return;
            if (Interlocked.CompareExchange(ref m_next, batch + 1, batch) != batch) continue;
            int start = (int)(batch - m_begin) * batchSize;
            Run(start..Math.Min(start + batchSize, m_count));
            Interlocked.Increment(ref m_done);
        }
    }
}
