/*
 * Tests promises that are completed by hand, together with the async methods that await them. What
 * the waiters see is gathered in Notes, often through CatchAsync. Waiters go on inside the call to
 * Resolve or Fail, so most tests can check Notes right after it. Frames are needed where the loop
 * itself completes something, or where a token is cancelled on another thread.
 */
using Foundation.Tests.Promises;

namespace Toolbox.Tests.Promises;

public sealed class ManualPromiseTests : PromiseTest
{
    [Theory]
    [InlineData("before it was made")]
    [InlineData("before it was awaited")]
    [InlineData("while it was awaited")]
    public void A_promise_whose_token_is_cancelled_fails(string moment)
    {
        using var source = new CancellationTokenSource();
        if (moment == "before it was made") source.Cancel();
        var promise = Promise<int>.Create(source.Token);
        // A token cancelled beforehand leaves the exception in the promise itself, so Preserve is
        // called just in the other cases.
        if (!promise.HasLocalException) promise.Preserve();
        if (moment == "before it was awaited") source.Cancel();
        Promise untyped = promise;
        CatchAsync(untyped).Forget();
        source.Cancel();
        // The promise has failed by now in all three cases, so this must change nothing and one
        // note remains.
        promise.Resolve(1);
        Assert.Equal(["Promise was canceled."], Notes);
    }

    [Fact]
    public void An_awaiter_that_is_asked_again_takes_nothing_from_another()
    {
        var promise = Promise<int>.Create();
        PromiseAwaiter<int> first = promise.GetAwaiter(), second = promise.GetAwaiter();
        for (int i = 0; i < 5; i++) Assert.False(first.IsCompleted || second.IsCompleted);
        promise.Resolve(7);

        Assert.Equal(7, Take(ref first));
        // An awaiter can take the result once. Its second attempt must throw without costing the
        // other awaiter its 7.
        Assert.Throws<PromiseException>(() => Take(ref first));
        Assert.Equal(7, Take(ref second));
        // With both results taken the source has been given up, and the old handle no longer fits
        // it.
        Assert.False(promise.Source!.IsValid(promise.Handle));

        // Passed by reference, so that what GetResult changes stays in the caller's awaiter.
        static int Take(ref PromiseAwaiter<int> awaiter) => awaiter.GetResult();
    }

    [Fact]
    public void A_token_cancelled_on_another_thread_fails_the_promise_on_the_main_thread()
    {
        using var source = new CancellationTokenSource();
        CatchAsync(Promise.Create(source.Token)).Forget();
        Task.Run(source.Cancel);
        // The failure waits for the main thread, so frames have to run until it is noted.
        RunUntil(() => Notes.Count > 0);
        Assert.Equal(["Promise was canceled."], Notes);
    }

    [Fact]
    public void A_promise_that_nobody_made_has_no_result() =>
        Assert.Throws<InvalidPromiseException>(() => default(Promise<int>).GetAwaiter().GetResult());

    [Fact]
    public void A_routine_waits_for_a_promise_and_meets_its_failure()
    {
        var promise = Promise<int>.Create();
        var routine = promise.ToCoroutine();
        // The routine asks for another round while the promise is pending, and ends in the first
        // step after it was resolved.
        Assert.True(routine.MoveNext() && routine.MoveNext());
        promise.Resolve(1);
        Assert.False(routine.MoveNext());

        promise = Promise<int>.Create();
        routine = promise.ToCoroutine();
        Assert.True(routine.MoveNext());
        promise.Fail(new FormatException());
        // The failure is thrown out of MoveNext, which is where whoever runs the routine meets it.
        Assert.Throws<FormatException>(() => routine.MoveNext());
    }

    [Fact]
    public void A_promise_that_failed_before_anybody_awaited_it_still_fails()
    {
        using var source = new CancellationTokenSource();
        var wait = Promise.Wait(9, source.Token);
        var typed = Promise<int>.Create();
        Promise untyped = Promise.Create();
        typed.Fail(new FormatException("typed"));
        untyped.Fail(new FormatException("untyped"));
        source.Cancel();
        RunFrames(2);
        // One promise is awaited twice, since a stored failure has to reach each late waiter and
        // not just the first.
        foreach (var promise in new[] { typed, untyped, untyped, wait }) CatchAsync(promise).Forget();
        Assert.Equal(["typed", "untyped", "untyped", "Promise was canceled."], Notes);
    }

    [Fact]
    public void A_manual_failure_reaches_the_awaiter_as_it_is_and_is_dropped_without_one()
    {
        var exception = new FormatException("as it is");
        Promise.Create().Fail(exception);
        var promise = Promise.Create();
        CatchAsync(promise).Forget();
        promise.Fail(exception);
        // The promise has already failed, so the second call adds no note.
        promise.Fail(exception);
        Assert.Equal(["as it is"], Notes);
    }

    [Fact]
    public void A_deleted_promise_drops_its_waiters()
    {
        var promise = Promise.Create();
        CatchAsync(promise).Forget();
        promise.Delete();
        // The waiter was dropped with the promise, so neither a result nor a failure reaches it.
        promise.Resolve();
        Assert.Empty(Notes);
    }

    [Fact]
    public void Only_manual_promises_can_be_resolved()
    {
        // The loop completes the first promise, and the second is complete from the start, so
        // neither can be resolved by hand.
        Assert.Throws<InvalidOperationException>(() => Promise.NextFrame().Resolve());
        Assert.Throws<InvalidOperationException>(() => Promise.Resolved(1).Resolve(2));
    }

    [Fact]
    public void The_resolver_can_leave_a_value_in_the_flow_of_the_waiter()
    {
        var value = new AsyncFlowValue<string>("test");
        var promise = Promise.Create();
        ReadAsync().Forget();
        // The method has to be waiting already, because its flow is the one entered here. The
        // value lands there and is gone from the resolver's flow after the block.
        using (promise.SwitchToAwaiterContext()) value.Value = "left by the resolver";
        Assert.False(value.HasValue);
        promise.Resolve();
        Assert.Equal(["left by the resolver"], Notes);

        async Promise ReadAsync()
        {
            await promise;
            Notes.Add(value.Value);
        }
    }

    /// <summary>
    /// Notes the message of a failure and nothing on success, so a missing note means that the
    /// promise succeeded or is still pending.
    /// </summary>
    async Promise CatchAsync(Promise promise)
    {
        try { await promise; }
        catch (Exception e) { Notes.Add(e.Message); }
    }

    [Fact]
    public void Waiters_go_on_inside_the_call_that_completes_the_newest_first()
    {
        var promise = Promise<int>.Create();
        for (var i = 1; i <= 4; i++) NoteAsync(i).Forget();
        promise.Resolve(5);
        // The waiters run in reverse order of their awaits, before Resolve returns.
        Assert.Equal(["4: 5", "3: 5", "2: 5", "1: 5"], Notes);

        async Promise NoteAsync(int waiter) => Notes.Add($"{waiter}: {await promise}");
    }

    [Fact]
    public void A_fifth_waiter_is_refused_and_the_others_stay()
    {
        var promise = Promise.Create();
        for (var i = 0; i < 4; i++) WaitAsync().Forget();
        // The fifth await fails at once, so the exception is already in the promise that the
        // method returns.
        Assert.IsType<PromiseAwaiterCapacityException>(WaitAsync().LocalException);
        Assert.Contains(".WaitAsync) failed with exception.", TakeProblem());
        promise.Resolve();
        Assert.Equal(4, Notes.Count);

        async Promise WaitAsync()
        {
            await promise;
            Notes.Add("done");
        }
    }

    [Fact]
    public void Flow_values_reach_started_methods_and_last_over_waits_but_never_reach_the_caller()
    {
        var value = new AsyncFlowValue<int>("test");
        value.Value = 1;
        OuterAsync().Forget();
        Notes.Add($"caller {value.Value}");
        RunFrames(2);
        Notes.Add($"caller {value.Value}");
        value.DeleteValue();
        // A started method gets a copy of the values: outer begins with 1 and sets 2, inner begins
        // with 2 and sets 3. Those changes last over the wait but do not travel back, so outer
        // still reads 2 after inner has ended and the caller reads 1 both times.
        Assert.Equal(["outer 1", "inner 2", "caller 1", "inner 3", "outer 2", "caller 1"], Notes);

        async Promise OuterAsync()
        {
            Notes.Add($"outer {value.Value}");
            value.Value = 2;
            await InnerAsync();
            Notes.Add($"outer {value.Value}");
        }

        async Promise InnerAsync()
        {
            Notes.Add($"inner {value.Value}");
            value.Value = 3;
            await Promise.NextFrame();
            Notes.Add($"inner {value.Value}");
        }
    }
}
