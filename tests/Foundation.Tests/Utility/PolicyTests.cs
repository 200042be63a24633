using Foundation.AssetManagement;

namespace Foundation.Tests.Utility;

public sealed class PolicyTests
{
    [Fact]
    public void Retries_wait_longer_up_to_a_limit_and_end()
    {
        Assert.Equal([4, 8, 16, 20, 20], Waits(RetryPolicy.Exponential(4, 20, 5)));
        Assert.Equal([1, 3, 5], Waits(new RetryPolicy(1, 1, 2, 0, 3)));
        Assert.Equal([5, 5], Waits(new RetryPolicy(8, 1, 0, 0, 2).SetMaxInterval(5)));
        Assert.Empty(Waits(RetryPolicy.Exponential(1, 1, 0)));

        static List<float> Waits(RetryPolicy policy)
        {
            var waits = new List<float>();
            while (policy.GetNextBackoffInterval(out float wait)) waits.Add(wait);
            return waits;
        }
    }

    [Fact]
    public void A_long_frame_makes_up_for_all_periods_that_it_spans()
    {
        int calls = 0;
        var action = new TimedAction(() => calls++, countdown: 0.5f, period: 1);
        action.Update(0.3f);
        Assert.Equal(0, calls);
        action.Update(0.3f);
        Assert.Equal(1, calls);
        action.Update(2);
        Assert.Equal(3, calls);
    }
}
