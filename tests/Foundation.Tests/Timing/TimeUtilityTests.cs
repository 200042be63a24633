using Engine.Loop;
using Foundation.Tests.Promises;
using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class TimeUtilityTests : PromiseTest
{
    [Theory]
    [InlineData(0.016f, 1, 0.016f)]
    [InlineData(0.3f, 1, 1.001f / 30)]      // a hitch
    [InlineData(0, 0, 0.001f / 120)]        // standing still
    [InlineData(0.005f, 2, 2.001f / 120)]   // the real length is what is held within its bounds
    public void Frames_count_within_bounds(float seconds, float scale, float expected)
    {
        Time.Scale = scale;
        RunFrames(1, seconds);
        Assert.Equal(expected, TimeUtility.ClampedDeltaTime, 1e-6f);
    }

    [Theory]
    [InlineData(1.5f, 1500)]
    [InlineData(0.0035f, 4)]
    [InlineData(-0.0025f, -2)]
    [InlineData(3_000_000, int.MaxValue)]
    public void Seconds_round_to_milliseconds(float seconds, long milliseconds) =>
        Assert.Equal(milliseconds, TimeUtility.SecToMs(seconds));
}
