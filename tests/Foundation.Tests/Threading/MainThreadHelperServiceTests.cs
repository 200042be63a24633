namespace Foundation.Tests.Threading;

public sealed class MainThreadHelperServiceTests : RuntimeTest
{
    [Fact]
    public void A_burst_is_spread_over_frames_and_keeps_its_order()
    {
        var service = Start<MainThreadHelperService>();
        var calls = new List<int>();
        for (int i = 0; i < 100; i++)
        {
            int number = i;
            ThreadUtility.RunOnMainThread(() =>
            {
                calls.Add(number);
                if (number == 3) throw new InvalidOperationException("three");
            });
        }

        service.OnUpdate();
        Assert.Equal(Enumerable.Range(0, 64), calls);
        Assert.Equal(
            ["Exception thrown in MainThreadQueueConsumer <- three",
                "MainThreadQueueConsumer exceeded max count of 64. Remaining actions: 36"],
            TakeProblems());
        service.OnUpdate();
        Assert.Equal(100, calls.Count);
    }
}
