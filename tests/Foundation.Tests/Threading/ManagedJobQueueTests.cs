namespace Foundation.Tests;

public class ManagedJobQueueTests
{
    [Fact]
    public void Jobs_run_one_by_one_in_their_order()
    {
        var queue = new ManagedJobQueue(3, ThreadPriority.Normal);
        var order = new List<int>();
        ManagedJobHandle last = default;
        for (int i = 0; i < 8; i++)
        {
            int number = i;
            last = queue.Run(() => order.Add(number));
        }
        last.Complete();
        Assert.Equal(Enumerable.Range(0, 8), order);
    }

    [Fact]
    public void A_full_queue_refuses_jobs_until_one_has_ended()
    {
        var queue = new ManagedJobQueue(8, ThreadPriority.Normal);
        using var gate = new ManualResetEventSlim();
        var first = queue.Run(gate.Wait);
        for (int i = 1; i < 8; i++) queue.Run(() => { });

        Assert.Throws<InvalidOperationException>(() => queue.Run(() => { }));
        Assert.False(first.IsCompleted);
        gate.Set();
        first.Complete();
        queue.Run(() => { }).Complete();
    }

    [Fact]
    public void A_failure_is_thrown_to_whoever_waits_for_the_job()
    {
        var queue = new ManagedJobQueue(8, ThreadPriority.Normal);
        var failed = queue.Run(() => throw new IOException("full"));

        Assert.Throws<IOException>(failed.Complete);
        Assert.Throws<IOException>(failed.Complete);
        queue.Run(() => { }).Complete();
        failed.Complete();
    }

    [Fact]
    public void A_job_for_no_queue_counts_as_completed()
    {
        var handle = ManagedJobRunner.Run(() => throw new IOException(), 2);
        Assert.True(handle.IsCompleted);
        handle.Complete();
    }
}
