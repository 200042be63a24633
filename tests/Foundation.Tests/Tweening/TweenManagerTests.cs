/*
 * Checks the life of a tween in the manager: start, delay, loops, completion, kill and failure,
 * and how the manager copes with many at once. Start, from the base class, adds a tween whose
 * setter records its values in Shown, and callbacks leave their marks in Notes. RunFrames advances
 * time by 1/32 second per frame, which a float holds exactly, so many expected values can be
 * compared without tolerance.
 */
using System.Numerics;
using Engine.Objects;
using Foundation.Tweening;

namespace Foundation.Tests.Tweening;

public sealed class TweenManagerTests : TweenTest
{
    [Fact]
    public void A_tween_shows_every_frame_and_ends_with_its_last_value()
    {
        var tween = Start(0, 8, 4 * Frame).OnCompleted(Notes, static n => n.Add("completed"))
            .OnKilled(Notes, static n => n.Add("killed"));
        RunFrames(3);
        Assert.Equal([2, 4, 6], Shown);
        Assert.True(tween.IsValid);
        // One frame more than the tween needs, to show that nothing follows the last value. A
        // normal end calls the completed callbacks first and then the killed ones.
        RunFrames(2);
        Assert.Equal([2, 4, 6, 8], Shown);
        Assert.Equal(["completed", "killed"], Notes);
        Assert.False(tween.IsValid);
    }

    /// <summary>
    /// A negative delay counts as time already spent: with one of two frames gone, the first update
    /// shows 8. With 2.2 frames, the first shows 8 / 2.2 = 3.636; after the second just 0.2 of a
    /// frame would remain, so the tween jumps to its end instead of showing 7.27.
    /// </summary>
    [Theory]
    [InlineData(0, 0, new float[] { 8 })]                                   // no time at all
    [InlineData(2, 2 * Frame, new float[] { 4, 8 })]                        // a delay
    [InlineData(2, -Frame, new float[] { 8 })]                              // begun halfway
    [InlineData(2.2f, 0, new float[] { 3.636f, 8 })]                        // so little is left that it ends now
    public void Length_and_delay_are_kept(float frames, float delay, float[] expected)
    {
        Start(0, 8, frames * Frame).SetDelay(delay);
        RunFrames(6);
        Assert.Equal(expected, Shown.Skip(Shown.Count - expected.Length), (a, b) => MathF.Abs(a - b) < 0.01f);
        Assert.Equal(delay > 0 ? expected.Length + 1 : expected.Length, Shown.Count); // the start value shows when the delay ends
    }

    [Fact]
    public void The_start_value_shows_at_once_if_wanted()
    {
        // The delay of 32 frames is far from over after three, so the single value comes from the
        // immediate update.
        Start(3, 8, 1, updateImmediately: true).SetDelay(1);
        RunFrames(3);
        Assert.Equal([3], Shown);
    }

    /// <summary>
    /// InQuad gives 4 * 0.5² = 1 at half time. The count adds plays to the first one: Yoyo with 1
    /// goes forth and back, with 2 forth again, and with 0 it plays once. On the way back the same
    /// curve is run in reverse.
    /// </summary>
    [Theory]
    [InlineData(TweenLoopType.Restart, 1, new float[] { 1, 4, 1, 4 })]
    [InlineData(TweenLoopType.Yoyo, 1, new float[] { 1, 4, 1, 0 })]
    [InlineData(TweenLoopType.Yoyo, 2, new float[] { 1, 4, 1, 0, 1, 4 })]
    [InlineData(TweenLoopType.Yoyo, 0, new float[] { 1, 4 })]
    public void Repetitions_follow_after_the_first_play(TweenLoopType type, int count, float[] expected)
    {
        Start(0, 4, 2 * Frame, JTEase.InQuad).SetLoops(type, count);
        RunFrames(10);
        Assert.Equal(expected, Shown.Select(static v => MathF.Round(v, 3)));
    }

    [Fact]
    public void An_endless_loop_can_be_told_to_end_with_its_present_play()
    {
        var tween = Start(0, 4, 4 * Frame).SetLoops(TweenLoopType.Restart, -1).OnCompleted(Notes, static n => n.Add("completed"));
        // Frame 13 is the first of the fourth play. The tween must therefore go on through frames
        // 14 and 15 and end with frame 16, as a completion with its full end value.
        RunFrames(13);
        tween.KillAfterLoop();
        RunFrames(2);
        Assert.Empty(Notes);
        RunFrames(1);
        Assert.Equal(["completed"], Notes);
        Assert.Equal(4, Shown[^1]);
    }

    [Fact]
    public void A_killed_tween_says_so_once_and_shows_nothing_more()
    {
        var tween = Start(0, 8, 1).OnCompleted(Notes, static n => n.Add("completed")).OnKilled(Notes, static n => n.Add("killed"));
        RunFrames(1);
        tween.Kill();
        // The second kill finds the handle invalid and must not call the callback again.
        tween.Kill();
        Assert.Equal(["killed"], Notes);
        RunFrames(2);
        Assert.Single(Shown);

        // The new tween gets the index of the killed one. The old handle must stay invalid all the
        // same, and a kill through it must not hit the new tween.
        var next = Start(0, 8, 1);
        Assert.Equal(tween.Index, next.Index);
        Assert.False(tween.IsValid);
        tween.Kill();
        Assert.True(next.IsValid);
    }

    [Fact]
    public void Setters_and_callbacks_may_start_and_kill_tweens()
    {
        var victim = Start(0, 8, 1);
        // The callback runs while the manager is updating its tweens, so it tests removing and
        // adding in the middle of that pass.
        Start(0, 1, Frame).OnCompleted(this, victim, static (test, victim) =>
        {
            victim.Kill();
            for (int i = 0; i < 400; i++) test.Start(0, 1, Frame);
        });
        RunFrames(1);
        Shown.Clear();
        RunFrames(1);
        // Exactly 400 values means that all the new tweens ran and that the victim showed nothing
        // after its kill.
        Assert.Equal(400, Shown.Count);
        Assert.False(victim.IsValid);
    }

    [Fact]
    public void A_tween_ends_with_the_object_it_is_bound_to()
    {
        var o = new SceneObject("Toy");
        var tween =
            Start(0, 8, 1).BindLifetime(o).SetCallerInfo("game/Toss.cs", 12).OnCompleted(Notes, static n => n.Add("completed"));
        RunFrames(1);
        o.Destroy();
        RunFrames(1);
        // The first frame after the destruction reports nothing yet; the kill and its message come
        // with the second. No value is shown in either, so the setter never touches the destroyed
        // object.
        Assert.Empty(TakeProblems());
        RunFrames(1);
        Assert.Single(Shown);
        Assert.Empty(Notes);
        Assert.False(tween.IsValid);
        Assert.Matches(@"^TweenManager: Bound object SceneObject is destroyed, killing tween TH\(.*\(Toss\.cs:12 ", TakeProblem());
    }

    [Theory]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    public void A_tween_that_fails_is_reported_and_ends_alone(float end)
    {
        var tween = Start(0, end, 1).OnKilled(Notes, static n => n.Add("killed"));
        Start(0, 8, 4 * Frame);
        RunFrames(1);
        // The neighbour's 8 / 4 = 2 is the only value recorded: the non-finite one never reaches
        // the list.
        Assert.Equal([2], Shown);
        Assert.Equal(["killed"], Notes);
        Assert.StartsWith("Exception in tween setter", TakeProblem());
        RunFrames(1);
        Assert.False(tween.IsValid);
    }

    [Fact]
    public void A_callback_that_fails_stops_nothing()
    {
        var tween = Start(0, 8, Frame)
            .OnCompleted(default, static (in _) => throw new InvalidOperationException())
            .OnCompleted(Notes, static n => n.Add("completed"))
            .OnKilled(Notes, static n => n.Add("killed"));
        RunFrames(1);
        Assert.StartsWith("Exception in tween completed callback.", TakeProblem());
        Assert.Equal(["completed", "killed"], Notes);
        Assert.False(tween.IsValid);
    }

    [Fact]
    public void Thousands_run_at_once_and_allocate_nothing()
    {
        var sum = new float[1];
        void StartMany()
        {
            for (int i = 0; i < 400; i++)
            {
                // The static lambda captures nothing and gets the array through the context, so
                // the test itself adds no closure for each tween.
                TweenManager.Instance.Add(
                    Vector4.Zero, Vector4.One, 8 * Frame, JTEase.Linear, JTInterpolation.Lerp, new ContextParams(sum),
                    static (in c, in _, _, current) => ((float[])c.Context1!)[0] += current.X);
            }
        }

        // A warm-up: each tween lives for eight frames, so about 3200 overlap. Buffers can grow to
        // that size here, before the allocations are measured.
        for (int i = 0; i < 40; i++)
        {
            StartMany();
            RunFrames(1);
        }

        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 20; i++)
        {
            StartMany();
            // Reset in each round, so that the sum holds the values of the last frame alone: eight
            // groups of 400 tweens, at 1/8 to 8/8 of their way, 1800 in total.
            sum[0] = 0;
            RunFrames(1);
        }

        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 20 * 400); // less than a byte for each of them
        Assert.Equal(400 * (1 + 2 + 3 + 4 + 5 + 6 + 7 + 8) / 8f, sum[0], 0.1f);
    }

    [Fact]
    public void More_than_512_at_once_come_and_go_in_turns()
    {
        var tweens = Enumerable.Range(0, 600).Select(_ => Start(0, 8, 1)).ToArray();
        // Killed while it is still waiting to be added; it must be dropped from the queue without
        // showing a value.
        tweens[599].Kill();
        RunFrames(1);
        Assert.Equal(512, Shown.Count);
        Assert.Equal("Max iterations reached in ProcessAddQueue", TakeProblem());
        RunFrames(1);
        // The first frame takes in 512 and reports that it stopped there. The second updates those
        // and the 88 left over, less the killed one: 599 more values.
        Assert.Equal(512 + 599, Shown.Count);
        Assert.False(tweens[599].IsValid);
        Assert.All(tweens[..599], static tween => Assert.True(tween.IsValid));
    }
}
