/*
 * Checks how long a preserved promise keeps its outcome for later awaiters, and what is logged if
 * nobody fetches it or it never completes.
 */
namespace Foundation.Tests.Promises;

public sealed class PreservedPromiseTests : PromiseTest
{
    [Fact]
    public void A_preserved_outcome_waits_for_as_many_awaiters_as_were_announced()
    {
        var promise = SevenAsync().Preserve(2);
        RunFrames(10);
        for (var i = 0; i < 2; i++) NoteAsync().Forget();
        Assert.Equal(["7", "7"], Notes);
        Assert.False(promise.Source!.IsValid(promise.Handle));

        async Promise NoteAsync() => Notes.Add($"{await promise}");
    }

    [Fact]
    public void A_preserved_failure_that_nobody_fetches_is_dropped_and_logged_in_the_end()
    {
        var promise = FailAsync().Preserve();
        // The outcome is still held after 14 seconds and gone after 26; the log is read after 41.
        RunSeconds(14);
        Assert.True(promise.Source!.IsValid(promise.Handle));
        RunSeconds(12);
        Assert.False(promise.Source!.IsValid(promise.Handle));
        RunSeconds(15);
        Assert.Contains("has timed out", TakeProblem());
    }

    [Fact]
    public void A_preserved_promise_that_stays_pending_is_reported()
    {
        Promise.Create().Preserve();
        RunSeconds(21);
        Assert.Matches("preserved (1|2).s. Awaiters: 1.", TakeProblem());
    }

    /// <summary>
    /// Frames of 1/30 second make the long waits cheap: 21 seconds take 630 frames.
    /// </summary>
    static void RunSeconds(int seconds) => RunFrames(seconds * 30, 1 / 30f);
}
