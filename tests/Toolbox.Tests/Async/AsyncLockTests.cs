using Foundation.Async;
using Foundation.Tests.Promises;

namespace Toolbox.Tests.Async;

public sealed class AsyncLockTests : PromiseTest
{
    readonly AsyncLock m_lock = new("test");

    [Fact]
    public void Flows_enter_one_at_a_time_in_the_order_in_which_they_asked()
    {
        foreach (var name in new[] { "a", "b", "c" }) WorkAsync(name).Forget();
        RunFrames(10);
        Assert.Equal(["a in", "a out", "b in", "b out", "c in", "c out"], Notes);
        Assert.False(m_lock.IsLocked);
    }

    [Fact]
    public void The_flow_that_holds_the_lock_gets_it_again_with_all_it_starts()
    {
        OuterAsync().Forget();
        WorkAsync("b").Forget();
        RunFrames(10);
        Assert.Equal(["a in", "inner in", "inner out", "a out", "b in", "b out"], Notes);

        async Promise OuterAsync()
        {
            using (await m_lock.LockAsync("a"))
            {
                Notes.Add("a in");
                await WorkAsync("inner");
                Notes.Add("a out");
            }
        }
    }

    [Fact]
    public void A_method_that_outlives_its_starters_hold_has_to_ask_like_others()
    {
        OuterAsync().Forget();
        WorkAsync("b").Forget();
        RunFrames(10);
        Assert.Equal(["b in", "b out", "left over in", "left over out"], Notes);

        async Promise OuterAsync()
        {
            using (await m_lock.LockAsync("a"))
            {
                LeftOverAsync().Forget();
                await Promise.NextFrame();
            }
        }

        async Promise LeftOverAsync()
        {
            await Promise.WaitFrames(2);
            await WorkAsync("left over");
        }
    }

    [Fact]
    public void Who_gives_up_waiting_is_passed_over()
    {
        using var source = new CancellationTokenSource();
        WorkAsync("a").Forget();
        CancelledAsync().Forget();
        m_lock.LockAsync("forgotten").Forget();
        WorkAsync("c").Forget();
        source.Cancel();
        RunFrames(10);
        Assert.Equal(["a in", "Promise was canceled.", "a out", "c in", "c out"], Notes);

        async Promise CancelledAsync()
        {
            try { await m_lock.LockAsync("b", source.Token); }
            catch (OperationCanceledException e) { Notes.Add(e.Message); }
        }
    }

    [Fact]
    public void Rejecting_fails_those_who_wait_and_leaves_the_holder_alone()
    {
        WorkAsync("a").Forget();
        WorkAsync("b").Forget();
        Assert.Equal(1, m_lock.RejectAll());
        Assert.Contains("Lock rejected all.", TakeProblem());
        RunFrames(5);
        Assert.Equal(["a in", "a out"], Notes);
    }

    [Fact]
    public void A_pipeline_locks_when_its_last_user_has_left_and_then_refuses_others()
    {
        var pipeline = new AsyncPipeline("test");
        var first = pipeline.Enter("first");
        LockAsync().Forget();
        var second = pipeline.Enter("second");
        first.Dispose();
        first.Dispose();
        Assert.Empty(Notes);
        second.Dispose();
        Assert.Equal(["locked"], Notes);
        Assert.Throws<InvalidOperationException>(() => pipeline.Enter("third"));
        RunFrames(1);
        pipeline.Enter("third").Dispose();

        async Promise LockAsync()
        {
            using var unlocker = await pipeline.LockAsync("locker");
            Notes.Add("locked");
            await Promise.NextFrame();
        }
    }

    async Promise WorkAsync(string name)
    {
        using var releaser = await m_lock.LockAsync(name);
        Notes.Add($"{name} in");
        await Promise.NextFrame();
        Notes.Add($"{name} out");
    }
}
