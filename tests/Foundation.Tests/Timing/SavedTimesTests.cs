using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class SavedTimesTests : RuntimeTest
{
    [SavedTime] const string Time = "saved_time", Ticks = "saved_ticks", Offer = "saved_offer_StartMs";

    static readonly long s_now = Repeatable.Noon.ToUnixTimeMilliseconds();

    /// <summary>The clock was set back by an hour, and is followed after a while.</summary>
    [Theory]
    [InlineData(Time, "NOW", "MOVED")]
    [InlineData("score", "NOW", null)]
    [InlineData("js_last_ad", "NOW", "MOVED")]    // kept by a script
    [InlineData("x", """{"EndMs":NOW,"Bots":[{"SeenMs": NOW },[NOW]]}""", """{"EndMs":MOVED,"Bots":[{"SeenMs": MOVED },[MOVED]]}""")]
    [InlineData("x", """{"Score":NOW,"EventId":"dn_NOW","Note":"a \"NOW","EndMs":1NOW}""", null)]
    [InlineData(Time, "dn_NOW", null)]
    [InlineData(Time, "-NOW", null)]
    [InlineData("x", "\"", null)]
    [InlineData("x", "{\"NOW", null)]
    public void Times_are_told_from_what_only_looks_like_one(string key, string text, string? moved)
    {
        string before = text.Replace("NOW", $"{s_now}", StringComparison.Ordinal);
        Start<GameClock>();
        Config.Set(key, before);
        Config.Set(Ticks, $"{Clock.GetUtcNow().UtcTicks}");
        Clock.WallClockOffset = TimeSpan.FromHours(-1);
        GameClock.Instance.OnUpdate();
        Clock.Advance(TimeSpan.FromMinutes(16));
        GameClock.Instance.OnUpdate();
        Assert.Equal(moved?.Replace("MOVED", $"{s_now - 3_600_000}", StringComparison.Ordinal) ?? before, Config.Get(key, ""));
        Assert.Equal($"{Repeatable.Noon.AddHours(-1).UtcTicks}", Config.Get(Ticks, ""));
    }

    [Fact]
    public void What_another_device_has_begun_in_the_future_begins_now()
    {
        Start<GameClock>();
        Config.Set("x", $$"""{"StartMs":{{s_now + 5000}},"EndMs":{{s_now + 9000}}}""");
        Config.Set("y", $$"""{"StartMs":{{s_now - 5000}},"EndMs":{{s_now + 9000}}}""");
        Config.Set(Offer, s_now + 5000);
        GameClock.OnSaveReplaced();
        Assert.Equal($$"""{"StartMs":{{s_now}},"EndMs":{{s_now + 4000}}}""", Config.Get("x", ""));
        Assert.Contains($"{s_now - 5000}", Config.Get("y", ""), StringComparison.Ordinal);
        Assert.Equal(s_now, Config.Get(Offer, 0L));
    }

    sealed class Round
    {
        [SavedTime] public long StartMs { get; set; }

        [SavedTime] public long EndMs { get; set; }

        [SavedTime] public long SeenMs { get; set; }
    }
}
