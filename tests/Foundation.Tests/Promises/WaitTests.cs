/*
 * Checks when the waits of Promise end, measured in frames, steps of a frame and seconds of play.
 * Each test starts an async method without awaiting it, advances the frame loop by hand and then
 * compares what the method recorded. Other tests cover waits that finish at once in an endless
 * loop, which run into a limit of calls per frame, as well as cancellation and timeouts.
 */
using Engine.Loop;

namespace Foundation.Tests.Promises;

public sealed class WaitTests : PromiseTest
{
    /// <summary>
    /// The number counts frames from the one whose Update began the wait. So 0 means the same
    /// frame, at the step named last.
    /// </summary>
    public static readonly TheoryData<string, Func<Promise>, int, FrameStep> Waits = new()
    {
        { "next frame", () => Promise.NextFrame(), 1, FrameStep.BeforeUpdate },
        { "three frames", () => Promise.WaitFrames(3), 3, FrameStep.BeforeUpdate },
        { "late", () => Promise.YieldLate(), 1, FrameStep.AfterLateUpdate },
        { "before late update", () => Promise.YieldBeforeLateUpdate(), 0, FrameStep.LateUpdate },
        { "sync point", () => Promise.NextFrameSyncPoint(), 0, FrameStep.AfterLateUpdate },
        { "no time", () => Promise.Wait(0), 0, FrameStep.Update },
        { "a time that went wrong", () => Promise.Wait(float.NaN), 0, FrameStep.Update },
        { "no frames", () => Promise.WaitFrames(0), 0, FrameStep.Update },
    };

    [Theory]
    [MemberData(nameof(Waits))]
    public void A_wait_that_begins_in_an_update_ends_at_its_point_of_the_frame(
        string name, Func<Promise> wait, int expectedFrames, FrameStep expectedStep)
    {
        _ = name;
        var step = FrameStep.PostedWork;
        int? endFrame = null;
        var endStep = step;
        var steps = Enum.GetValues<FrameStep>();
        // Each mark records the step being run. The marks are registered with -1000 against the 0
        // of begin, so that the step is known before its other work runs, and they are kept in an
        // array because Remove needs the same delegates.
        var marks = steps.Select(s => new Action(() => step = s)).ToArray();
        Action begin = () => WaitAsync().Forget();
        for (var i = 0; i < steps.Length; i++) FrameLoop.Add(steps[i], -1000, marks[i]);
        FrameLoop.Add(FrameStep.Update, 0, begin);
        // RunFrames(1) moves on to the next frame before begin is called, so the wait starts in
        // Time.Frame + 1.
        var frame = Time.Frame + 1;
        RunFrames(1);
        // Without this removal each of the four following frames would start another wait and
        // overwrite endFrame.
        FrameLoop.Remove(FrameStep.Update, begin);
        RunFrames(4);
        for (var i = 0; i < steps.Length; i++) FrameLoop.Remove(steps[i], marks[i]);

        Assert.Equal(frame + expectedFrames, endFrame);
        Assert.Equal(expectedStep, endStep);

        async Promise WaitAsync()
        {
            await wait();
            endFrame = Time.Frame;
            endStep = step;
        }
    }

    /// <summary>
    /// At 60 frames a second, 0.49 seconds take 29.4 frames, so the wait ends in the 30th. At
    /// double speed it is 14.7, so the 15th, and the same holds for slow frames that count as 1/30
    /// second each.
    /// </summary>
    [Theory]
    [InlineData(0.49f, 60, 1, 30)]
    [InlineData(0.49f, 60, 2, 15)]    // follows the time scale
    [InlineData(0.49f, 10, 1, 15)]    // slow frames count as 1/30 of a second
    public void Seconds_are_seconds_of_play(float seconds, int frameRate, float timeScale, int frames)
    {
        Time.Scale = timeScale;
        var promise = Promise.Wait(seconds).Preserve();
        RunFrames(frames - 1, 1f / frameRate);
        Assert.True(promise.IsAwaitable);
        RunFrames(1, 1f / frameRate);
        Assert.False(promise.IsAwaitable);
    }

    [Fact]
    public void A_wait_that_is_over_can_still_be_awaited()
    {
        var wait = Promise.Wait(0.1f);
        RunFrames(60);
        AwaitAsync().Forget();
        // No frame runs after the await begins, so a finished wait must let the method continue at
        // once.
        Assert.Equal(["done"], Notes);

        async Promise AwaitAsync()
        {
            await wait;
            Notes.Add("done");
        }
    }

    [Fact]
    public void A_loop_over_empty_waits_does_not_hold_up_the_frame()
    {
        var count = 0;
        LoopAsync().Forget();
        // Forget returns although the loop has no end: the awaits complete at once until the limit
        // is reached, and then the loop is suspended.
        Assert.InRange(count, 2000, 2100);
        Assert.Equal("Calls this frame exceeded MAX_CALLS = 2048", TakeProblem());

        async Promise LoopAsync()
        {
            while (true)
            {
                count++;
                await Promise.Wait(0);
            }
        }
    }

    [Fact]
    public void A_loop_over_empty_steps_of_time_fails()
    {
        LoopAsync().Forget();
        // Unlike Wait(0), WaitContinuous(0) throws at the limit, which ends the loop. The
        // innermost message is noted, so an exception wrapped around it makes no difference.
        Assert.Equal(["Calls this frame exceeded MAX_CALLS = 2048"], Notes);
        Assert.Contains("WaitContinuous", TakeProblem());

        async Promise LoopAsync()
        {
            try
            {
                while (true) await Promise.WaitContinuous(0);
            }
            catch (Exception e) { Notes.Add(e.GetBaseException().Message); }
        }
    }

    [Fact]
    public void A_cancelled_wait_fails_when_it_would_be_looked_at_next()
    {
        using var source = new CancellationTokenSource();
        WaitAsync().Forget();
        source.Cancel();
        // Cancelling does not resume the waiter by itself; the next frame does.
        Assert.Empty(Notes);
        RunFrames(1);
        Assert.Equal(["Promise was canceled."], Notes);

        async Promise WaitAsync()
        {
            try { await Promise.Wait(100, source.Token); }
            catch (OperationCanceledException e) { Notes.Add(e.Message); }
        }
    }

    /// <summary>
    /// With -1 the wait outlasts all five frames. A timeout of 0.05 seconds is used up after three
    /// frames of 1/60, before the condition holds.
    /// </summary>
    [Theory]
    [InlineData(0, -1, "True")]       // holds at once
    [InlineData(5, -1, "True")]
    [InlineData(5, 0.05f, "False")]   // three frames at most
    public void Waiting_for_a_condition_ends_when_it_holds_or_time_runs_out(int framesToHold, float timeout, string result)
    {
        var end = Time.Frame + framesToHold;
        WaitAsync().Forget();
        RunFrames(10);
        Assert.Equal([result], Notes);

        async Promise WaitAsync() => Notes.Add($"{await Promise.WaitUntil(end, static end => Time.Frame >= end, timeout)}");
    }

    [Fact]
    public void A_continuous_wait_tells_by_how_much_it_went_beyond()
    {
        WaitAsync().Forget();
        RunFrames(4);
        // Four frames of 1/60 make 0.0667 seconds, which is 0.0067 more than the 0.06 asked for.
        Assert.Equal(["0.0067"], Notes);

        async Promise WaitAsync() => Notes.Add(FormattableString.Invariant($"{await Promise.WaitContinuous(0.06f):0.0000}"));
    }
}
