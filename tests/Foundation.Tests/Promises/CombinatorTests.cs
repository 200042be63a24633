namespace Foundation.Tests.Promises;

public sealed class CombinatorTests : PromiseTest
{
    [Fact]
    public void All_report_the_first_failure_in_their_order_however_long_ago_it_was()
    {
        NoteAsync(Promise.WhenAll(Promise.Wait(60), FailAfterAsync(2, "second"), FailAfterAsync(1, "third"))).Forget();
        RunFrames(59 * 30, 1 / 30f);
        Assert.Empty(Notes);
        RunFrames(2 * 30, 1 / 30f);
        Assert.Equal(["second"], Notes);
        // The other failure is logged only when its unobserved outcome is cleaned up.
        RunFrames(20 * 30, 1 / 30f);
        Assert.Contains("third", TakeProblem());
    }

    [Fact]
    public void The_race_goes_to_the_first_and_the_other_runs_on()
    {
        var slow = Promise.Create();
        var fast = Promise.WaitFrames(3);
        RaceAsync().Forget();
        RunFrames(5);
        Assert.Equal(["fast: True"], Notes);
        Assert.False(slow.Source!.IsValid(slow.Handle));

        async Promise RaceAsync() => Notes.Add($"fast: {await Promise.Race(slow, fast) == fast}");
    }

    [Fact]
    public void Repeating_pauses_between_the_calls_and_ends_with_a_failure()
    {
        NoteAsync(Promise.Repeat(5, 0.095f, Call)).Forget();
        Assert.Equal(["0"], Notes);
        RunFrames(6);
        Assert.Equal(["0", "1"], Notes);
        RunFrames(20);
        Assert.Equal(["0", "1", "2", "success"], Notes);
        Assert.StartsWith("Exception in Repeat", TakeProblem());

        void Call(int index)
        {
            Notes.Add($"{index}");
            if (index == 2) throw new FormatException();
        }
    }

    [Theory]
    [InlineData(3, "success")]
    [InlineData(100, "Promise timed out")]
    public void A_promise_can_be_given_a_time_limit(int frames, string result)
    {
        NoteAsync(Promise.WaitFrames(frames).Timeout(50)).Forget();
        for (var i = 0; i < 10; i++)
        {
            Clock.Advance(TimeSpan.FromMilliseconds(10));
            RunFrames(1);
        }
        Assert.Equal([result], Notes);
    }

    [Fact]
    public void A_failed_task_fails_its_promise_and_a_cancelled_one_cancels_it()
    {
        var tasks = new[] { new TaskCompletionSource<int>(), new TaskCompletionSource<int>() };
        foreach (var task in tasks) NoteAsync(task.Task.ToPromise()).Forget();
        tasks[0].SetException(new FormatException("task failed"));
        tasks[1].SetCanceled();
        RunFrames(1);
        Assert.Equal(["task failed", "Task<Int32> was canceled"], Notes);
    }

    async Promise NoteAsync(Promise promise)
    {
        try
        {
            await promise;
            Notes.Add("success");
        }
        catch (Exception e) { Notes.Add(e.GetBaseException().Message); }
    }

    static async Promise FailAfterAsync(float seconds, string message)
    {
        await Promise.Wait(seconds);
        throw new FormatException(message);
    }
}
