/*
 * Drives promises by hand through Resolve, Fail, Delete and cancellation, and checks what reaches
 * those who await them. Most outcomes are observed through CatchAsync, which is started without
 * being awaited and writes the message of a caught exception into Notes. Where no frame runs
 * between an action and its assertion, the test also shows that the waiter resumes within the call
 * itself.
 */
namespace Foundation.Tests.Promises;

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
        // A promise made from a cancelled token already carries its exception. Otherwise it is
        // preserved, so that a cancellation before the await is still there for CatchAsync to
        // find.
        if (!promise.HasLocalException) promise.Preserve();
        if (moment == "before it was awaited") source.Cancel();
        Promise untyped = promise;
        CatchAsync(untyped).Forget();
        // Only in the last case does this cancel anything, as a second Cancel on a source has no
        // effect. The Resolve after it must not add to the single note.
        source.Cancel();
        promise.Resolve(1);
        Assert.Equal(["Promise was canceled."], Notes);
    }

    [Fact]
    public void An_awaiter_that_is_asked_again_takes_nothing_from_another()
    {
        var promise = Promise<int>.Create();
        PromiseAwaiter<int> first = promise.GetAwaiter(), second = promise.GetAwaiter();
        // Asking for completion repeatedly must not count as fetching the result, or one awaiter
        // would use up the share of the other.
        for (int i = 0; i < 5; i++) Assert.False(first.IsCompleted || second.IsCompleted);
        promise.Resolve(7);

        Assert.Equal(7, Take(ref first));
        // Each awaiter takes its result once. The failed second attempt leaves the 7 for the other
        // awaiter, and the handle becomes invalid after both have taken theirs.
        Assert.Throws<PromiseException>(() => Take(ref first));
        Assert.Equal(7, Take(ref second));
        Assert.False(promise.Source!.IsValid(promise.Handle));

        static int Take(ref PromiseAwaiter<int> awaiter) => awaiter.GetResult();
    }

    [Fact]
    public void A_token_cancelled_on_another_thread_fails_the_promise_on_the_main_thread()
    {
        using var source = new CancellationTokenSource();
        CatchAsync(Promise.Create(source.Token)).Forget();
        Task.Run(source.Cancel);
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
        // The routine goes on while the promise is pending and ends with false once it is
        // resolved. A failure comes out of MoveNext as the exception itself.
        Assert.True(routine.MoveNext() && routine.MoveNext());
        promise.Resolve(1);
        Assert.False(routine.MoveNext());

        promise = Promise<int>.Create();
        routine = promise.ToCoroutine();
        Assert.True(routine.MoveNext());
        promise.Fail(new FormatException());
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
        // The untyped promise appears twice because a stored failure can be awaited again and must
        // give the same message.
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
        // The waiter was resumed by the first Fail, so the second must leave no further note.
        promise.Fail(exception);
        Assert.Equal(["as it is"], Notes);
    }

    [Fact]
    public void A_deleted_promise_drops_its_waiters()
    {
        var promise = Promise.Create();
        CatchAsync(promise).Forget();
        promise.Delete();
        promise.Resolve();
        // CatchAsync notes only exceptions, so an empty list means that the deletion did not reach
        // the waiter as a failure.
        Assert.Empty(Notes);
    }

    [Fact]
    public void Only_manual_promises_can_be_resolved()
    {
        Assert.Throws<InvalidOperationException>(() => Promise.NextFrame().Resolve());
        Assert.Throws<InvalidOperationException>(() => Promise.Resolved(1).Resolve(2));
    }

    [Fact]
    public void The_resolver_can_leave_a_value_in_the_flow_of_the_waiter()
    {
        var value = new AsyncFlowValue<string>("test");
        var promise = Promise.Create();
        ReadAsync().Forget();
        // ReadAsync is already waiting here, so there is a flow to switch to. The value is set in
        // that flow alone, which is why it is missing after the using statement and present when
        // the waiter resumes.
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

    async Promise CatchAsync(Promise promise)
    {
        try { await promise; }
        catch (Exception e) { Notes.Add(e.Message); }
    }
}
