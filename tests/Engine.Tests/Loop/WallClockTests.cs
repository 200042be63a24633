using Engine.Loop;

namespace Engine.Tests.Loop;

public sealed class WallClockTests
{
    /// <param name="machine">The hours that the machine's clock shows at each reading.</param>
    /// <param name="expected">The hours that the game reads, in one run or in as many.</param>
    [Theory]
    [InlineData(new[] { 1, 2, 9.0 }, new[] { 1, 2, 9.0 })]
    [InlineData(new[] { 1, 9, 2, 4, 5.0 }, new[] { 1, 9, 9, 11, 12.0 })]        // was ahead for a while
    [InlineData(new[] { 5, 0, 1, 0, 1, 8.0 }, new[] { 5, 5, 6, 6, 7, 8.0 })]    // without a battery, until it is set
    [InlineData(new[] { 5, 4, 7, 6.0 }, new[] { 5, 5, 7, 7.0 })]
    [InlineData(new[] { 5, 0, 4.99, 5.49 }, new[] { 5, 5, 5, 5.49 })]           // set right again, but to a little less
    public void Time_never_goes_back_and_never_stands_still(double[] machine, double[] expected)
    {
        var provider = new ManualTimeProvider(Repeatable.Noon);
        WallClock clock = new(provider), restarted = clock;
        for (int i = 0; i < machine.Length; i++)
        {
            provider.WallClockOffset = TimeSpan.FromHours(machine[i]);
            var (last, ahead) = restarted.Read();
            Assert.Equal((Repeatable.Noon.AddHours(expected[i]), last), (clock.UtcNow, clock.UtcNow));
            restarted = new WallClock(provider);
            restarted.GoOnFrom(last, ahead);
        }
    }
}
