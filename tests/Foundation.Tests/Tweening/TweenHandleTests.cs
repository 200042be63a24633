/*
 * Covers what callers attach to a tween handle: callbacks with typed arguments, callbacks with
 * shared context slots, and await. Callbacks write into Notes, whose content and order are
 * compared after the frames have run.
 */
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class TweenHandleTests : TweenTest
{
    [Fact]
    public void Callbacks_get_back_what_was_given()
    {
        long extra = 5;
        Start(0, 1, Frame)
            .OnCompleted(Notes, "one", extra, static (notes, text, number) => notes.Add($"{text} {number}"))
            .OnKilled(Notes, "two", "three", 7f, static (notes, a, b, number) => notes.Add($"{a} {b} {number}"));
        // The number was stored by value when the callback was registered, so this change must not
        // reach the first tween, which still reports 5.
        extra = 6;
        RunFrames(1);
        Start(0, 1, Frame).OnCompleted(Notes, extra, static (notes, number) => notes.Add($"{number}"));
        // A default handle refers to no tween; registering on it is accepted and has no effect.
        default(TweenHandle).OnCompleted(Notes, static notes => notes.Add("never"));
        RunFrames(1);
        Assert.Equal(["one 5", "two three 7", "6"], Notes);
    }

    [Fact]
    public void Several_callbacks_share_their_contexts()
    {
        Start(0, 1, Frame)
            .OnCompleted(
                new ContextParams(Notes, "a"), static (in c) => ((List<string>)c.Context1!).Add($"1 {c.Context2} {c.Context3}"))
            .OnCompleted(new ContextParams("ignored", "b", "c"),
                static (in c) => ((List<string>)c.Context1!).Add($"2 {c.Context2} {c.Context3}"));
        RunFrames(1);
        Assert.Equal(["1 a c", "2 a c"], Notes);
    }

    [Fact]
    public void A_wait_for_a_tween_ends_in_the_frame_after_it()
    {
        Await(Start(0, 1, 2 * Frame), "completed").Forget();
        var killed = Start(0, 1, 1);
        Await(killed, "killed").Forget();
        Await(default, "none").Forget();
        // Awaiting a default handle continues at once, before a frame has run.
        Assert.Equal(["none"], Notes);
        RunFrames(2);
        Assert.Equal(["none"], Notes);
        killed.Kill();
        RunFrames(1);
        // Both waits resume in the same frame and their order is left open, so the notes are
        // sorted, with "none" put first.
        Assert.Equal(["none", "completed", "killed"], Notes.Order().OrderBy(static n => n != "none"));

        async Promise Await(TweenHandle tween, string note)
        {
            await tween;
            Notes.Add(note);
        }
    }
}
