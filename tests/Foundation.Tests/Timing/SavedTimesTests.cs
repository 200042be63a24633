using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class SavedTimesTests : RuntimeTest
{
    static readonly long s_now = Repeatable.Noon.ToUnixTimeMilliseconds();

    /// <summary>The clock was set back by an hour, and is followed after a while.</summary>
    [Theory]
    [InlineData("NOW", "MOVED")]
    [InlineData("""{"EndMs":NOW,"Bots":[{"Ms": NOW },[NOW]]}""", """{"EndMs":MOVED,"Bots":[{"Ms": MOVED },[MOVED]]}""")]
    [InlineData("""{"EventId":"dn_NOW","Note":"a \"NOW","Odd":0.NOW,"Long":1NOW}""", null)]
    [InlineData("dn_NOW", null)]
    [InlineData("-NOW", null)]
    [InlineData("\"", null)]
    [InlineData("{\"NOW", null)]
    public void Times_are_told_from_what_only_looks_like_one(string text, string? moved)
    {
        string before = text.Replace("NOW", $"{s_now}", StringComparison.Ordinal);
        Start<GameClock>();
        Config.Set("x", before);
        Config.Set("ticks", $"{Clock.GetUtcNow().UtcTicks}");
        Clock.WallClockOffset = TimeSpan.FromHours(-1);
        GameClock.Instance.OnUpdate();
        Clock.Advance(TimeSpan.FromMinutes(16));
        GameClock.Instance.OnUpdate();
        Assert.Equal(moved?.Replace("MOVED", $"{s_now - 3_600_000}", StringComparison.Ordinal) ?? before, Config.Get("x", ""));
        Assert.Equal($"{Repeatable.Noon.AddHours(-1).UtcTicks}", Config.Get("ticks", ""));
    }

    [Fact]
    public void What_another_device_has_begun_in_the_future_begins_now()
    {
        Start<GameClock>();
        Config.Set("x", $$"""{"StartMs":{{s_now + 5000}},"EndMs":{{s_now + 9000}}}""");
        Config.Set("y", $$"""{"StartMs":{{s_now - 5000}},"EndMs":{{s_now + 9000}}}""");
        Config.Set("offer_StartMs", s_now + 5000);
        GameClock.OnSaveReplaced();
        Assert.Equal($$"""{"StartMs":{{s_now}},"EndMs":{{s_now + 4000}}}""", Config.Get("x", ""));
        Assert.Contains($"{s_now - 5000}", Config.Get("y", ""), StringComparison.Ordinal);
        Assert.Equal(s_now, Config.Get("offer_StartMs", 0L));
    }
}
