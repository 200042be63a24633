using Foundation.Promises;

namespace Foundation.Tests.Promises;

public sealed class AsyncMethodTests : PromiseTest
{
    [Fact]
    public void A_method_runs_up_to_its_first_wait_and_goes_on_when_that_is_over()
    {
        var step = 0;
        CountAsync().Forget();
        Assert.Equal(1, step);
        RunFrames(1);
        Assert.Equal(2, step);
        RunFrames(2);
        Assert.Equal(2, step);
        RunFrames(1);
        Assert.Equal(3, step);

        async Promise CountAsync()
        {
            step++;
            await Promise.NextFrame();
            step++;
            await Promise.WaitFrames(3);
            step++;
        }
    }
}
