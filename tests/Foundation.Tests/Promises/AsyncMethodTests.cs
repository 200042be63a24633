using System.Text;
using Engine.Loop;

namespace Foundation.Tests.Promises;

public sealed class AsyncMethodTests : PromiseTest
{
    [Fact]
    public void A_method_runs_up_to_its_first_wait_and_goes_on_when_that_is_over()
    {
        CountAsync().Forget();
        Assert.Equal(["first"], Notes);
        RunFrames(1);
        Assert.Equal(["first", "second"], Notes);
        RunFrames(2);
        Assert.Equal(2, Notes.Count);
        RunFrames(1);
        Assert.Equal(["first", "second", "last 7"], Notes);

        async Promise CountAsync()
        {
            Notes.Add("first");
            await Promise.NextFrame();
            Notes.Add("second");
            Notes.Add($"last {await SevenAsync()}");
        }

        async Promise<int> SevenAsync()
        {
            await Promise.WaitFrames(3);
            return 7;
        }
    }

    [Fact]
    public void All_awaiters_of_a_failed_method_catch_the_same_exception()
    {
        var failing = FailAsync();
        var caught = new List<Exception>();
        for (var i = 0; i < 2; i++) CatchAsync().Forget();
        RunFrames(1);

        var aggregate = Assert.IsType<AggregateException>(caught[0]);
        Assert.Same(caught[0], caught[1]);
        Assert.StartsWith("Promise (PromiseTest.FailAsync) failed with exception.", aggregate.Message);
        Assert.IsType<FormatException>(aggregate.InnerException);
        Assert.False(failing.Source!.IsValid(failing.Handle));

        async Promise CatchAsync()
        {
            try { await failing; }
            catch (Exception e) { caught.Add(e); }
        }
    }

    [Fact]
    public void A_failure_that_nobody_awaits_is_logged_once()
    {
        FailAsync().Forget();
        RunFrames(1);
        Assert.StartsWith("Non-awaited promise (PromiseTest.FailAsync) failed with exception.", TakeProblem());
    }

    [Fact]
    public void A_failure_before_the_first_wait_is_logged_and_thrown_to_whoever_awaits_or_forgets()
    {
        var promise = FailAtOnceAsync();
        Assert.Contains(".FailAtOnceAsync) failed with exception.", TakeProblem());
        Assert.Throws<FormatException>(() => promise.Forget());
        Promise untyped = promise;
        Assert.Throws<FormatException>(() => untyped.GetAwaiter().GetResult());

        static async Promise<int> FailAtOnceAsync()
        {
            await Promise.Resolved();
            throw new FormatException();
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void After_a_task_a_promise_method_goes_on_on_the_main_thread(bool continueOnCapturedContext)
    {
        var task = new TaskCompletionSource();
        var promise = WorkAsync();
        CompleteElsewhere(task);
        RunUntil(() => promise.Source!.GetIsCompleted(promise.Handle));
        Assert.Equal(["main thread"], Notes);

        async Promise WorkAsync()
        {
            await task.Task.ConfigureAwait(continueOnCapturedContext);
            Notes.Add(MainThread.IsCurrent ? "main thread" : "elsewhere");
        }
    }

    /// <summary>If the test runner's continuation needed another frame of the game, it would hang.</summary>
    [Fact]
    public void A_test_can_end_while_work_is_under_way()
    {
        var task = new TaskCompletionSource();
        WaitAsync().Forget();
        CompleteElsewhere(task);
        WaitLonger();

        async Promise WaitAsync() => await task.Task;

        static async void WaitLonger() => await Task.Delay(20);
    }

    [Fact]
    public void What_waits_for_a_task_does_not_outlast_a_fresh_start()
    {
        var task = new TaskCompletionSource();
        WaitAsync().Forget();
        Repeatable.Forget();
        CompleteElsewhere(task);
        RunFrames(2);
        Assert.Empty(Notes);

        async Promise WaitAsync()
        {
            await task.Task;
            Notes.Add("on it goes");
        }
    }

    [Fact]
    public void A_task_method_awaits_promises()
    {
        var task = AddAsync();
        RunFrames(1);
        Assert.Empty(Notes);
        RunFrames(1);
        Assert.Equal(["3"], Notes);
        Assert.True(task.IsCompletedSuccessfully);

        async Task AddAsync()
        {
            await Promise.NextFrame();
            Notes.Add($"{1 + await TwoAsync()}");
        }

        static async Promise<int> TwoAsync()
        {
            await Promise.NextFrame();
            return 2;
        }
    }

    [Fact]
    public void Another_thread_cannot_await_a_pending_promise()
    {
        var promise = Promise.NextFrame();
        var task = Task.Run(async () => await promise);
        RunUntil(() => task.IsCompleted);
        Assert.IsType<InvalidOperationException>(task.Exception?.InnerException);
    }

    [Fact]
    public void Each_method_keeps_a_context_of_its_own_below_that_of_its_caller()
    {
        var root = AsyncFlowContext.Current;
        var seen = new List<AsyncFlowContext>();
        NestAsync(2).Forget();
        RunFrames(2);

        var (outer, inner) = (seen[0], seen[1]);
        Assert.Equal([outer, inner, inner, outer], seen);
        Assert.Equal((root.FlowId, root.ContextId, root.Depth + 1), (outer.FlowId, outer.ParentContextId, outer.Depth));
        Assert.Equal((root.FlowId, outer.ContextId, root.Depth + 2), (inner.FlowId, inner.ParentContextId, inner.Depth));
        Assert.Equal(root, AsyncFlowContext.Current);
        Assert.NotEqual(root.FlowId, AsyncFlowContext.Create().FlowId);

        async Promise NestAsync(int levels)
        {
            seen.Add(AsyncFlowContext.Current);
            await (levels > 1 ? NestAsync(levels - 1) : Promise.NextFrame());
            seen.Add(AsyncFlowContext.Current);
        }
    }

    [Fact]
    public void The_summary_names_methods_that_run_for_long()
    {
        WaitAsync().Forget();
        RunFrames(14);
        Assert.DoesNotContain("Long running", Summary());
        RunFrames(1, 15);
        Assert.Contains("Long running: 15.23s --AsyncMethodTests.The_summary_names_methods_that_run_for_long.WaitAsync", Summary());

        static async Promise WaitAsync() => await Promise.Create();

        static string Summary()
        {
            var text = new StringBuilder();
            Promise.GetSummary(text);
            return text.ToString();
        }
    }

    [Fact]
    public void Waiting_allocates_nothing()
    {
        for (var i = 0; i < 10; i++) LoopAsync().Forget();
        RunFrames(100);
        Assert.Equal(0, Allocations.Of(() => RunFrames(100)));

        static async Promise LoopAsync()
        {
            while (true)
            {
                await Promise.NextFrame();
                await Promise.Wait(0.01f);
                await Promise.Resolved(1);
            }
        }
    }

    static void CompleteElsewhere(TaskCompletionSource task)
    {
        var thread = new Thread(task.SetResult);
        thread.Start();
        thread.Join();
    }
}
