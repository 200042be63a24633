using Engine.Loop;
using Engine.Objects;
using Foundation.Performance;
using Foundation.Tests.Promises;

namespace Foundation.Tests.Performance;

public sealed class PerformanceServiceTests : PromiseTest
{
    [Fact]
    public void Each_time_the_system_asks_again_more_memory_is_given_back()
    {
        var service = DataAsset.Create<PerformanceService>();
        service.OnCreate();
        Assert.False(service.LowMemoryReported);
        Assert.Contains("trimmed", Ask(0));
        Assert.Null(Ask(3));
        Assert.Contains("hard GC (t=6.0s)", Ask(3));
        Assert.Null(Ask(9));
        Assert.Contains("unload assets", Ask(1));
        Assert.Null(Ask(29));
        Assert.Contains("trimmed", Ask(1));
        Assert.Contains("hard GC", Ask(5));
        Assert.True(service.LowMemoryReported);

        string? Ask(double secondsLater)
        {
            Clock.Advance(TimeSpan.FromSeconds(secondsLater));
            App.ReportLowMemory();
            return TakeProblems().SingleOrDefault();
        }
    }
}
