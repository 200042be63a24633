/*
 * Checks that a late condition completes its promise in the very frame in which it becomes true.
 */
using Engine.Loop;
using Foundation.Tests.Promises;

namespace Toolbox.Tests.Promises;

public sealed class LateConditionTests : PromiseTest
{
    [Fact]
    public void A_late_condition_is_looked_at_behind_the_late_updates()
    {
        int frame = Time.Frame + 2;
        // The wanted frame is passed along as state, so the static condition captures nothing.
        PromiseSourceFactory.GetOrCreate<WaitLateConditionPromiseSource<int>>()
            .AllocatePromise(new(frame, static wanted => Time.Frame >= wanted, default))
            .ContinueWith(() => Notes.Add($"{Time.Frame - frame}"));
        RunFrames(1);
        Assert.Empty(Notes);
        RunFrames(2);
        Assert.Equal(["0"], Notes);
    }
}
