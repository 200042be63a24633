using System.Globalization;
using System.Text.RegularExpressions;
using Core.Economy;
using Core.Gameplay.UI;
using Core.LiveOps;
using Core.Lives;
using Core.Shop.Data;
using Engine.Loop;
using Game.Tests.LiveOps;

namespace Game.Tests.Clocks;

/// <summary>
/// Whatever lasts keeps its length while the machine's clock is wrong. What that is isn't listed: the running events and offers are
/// found among the services, and all countdowns, limits and cooldowns as times in the save that lie ahead.
/// </summary>
public sealed partial class WrongClockTests : LiveOpsTest
{
    const long Minute = TimeSpan.MillisecondsPerMinute, Day = TimeSpan.MillisecondsPerDay;

    /// <summary>For whatever runs while the clock is wrong, besides the frames that notice it.</summary>
    const long Tolerance = 5_000;

    static LifeService Lives => LifeService.Instance;

    static ILiveOpsFeature[] Features => [.. Service.Services.OfType<ILiveOpsFeature>()];

    [Theory]
    [InlineData(1, false)]
    [InlineData(-1, false)]
    [InlineData(24 * 400, false)]
    [InlineData(-24 * 400, false)]
    [InlineData(24 * 400, true)]
    [InlineData(-24 * 400, true)]
    public void A_moment_changes_nothing(int hours, bool betweenTwoRuns)
    {
        BeginEverything();
        var before = ReadWhatIsLeft();
        SetClock(TimeSpan.FromHours(hours));
        if (betweenTwoRuns) QuitAndStart();
        RunEverything();
        SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft());
    }

    [Theory]
    [InlineData(1, false)]
    [InlineData(24, false)]
    [InlineData(24 * 400, false)]
    [InlineData(1, true)]
    [InlineData(24, true)]
    [InlineData(24 * 400, true)]
    public void What_began_while_the_clock_was_ahead_lasts_as_long_as_ever(int hours, bool isRightAfterReboot)
    {
        Reboot(clockSetBy: TimeSpan.FromHours(hours));
        BeginEverything();
        Lives.DebugStopUnlimited();
        Lives.DebugClearLives();
        var before = ReadWhatIsLeft();
        if (isRightAfterReboot) Reboot(clockSetBy: TimeSpan.FromHours(-hours));
        else SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft());

        // The clock stays so, and is followed in the end.
        Pass(TimeSpan.FromMinutes(20));
        Pass(TimeSpan.FromMinutes(10));
        Assert.Equal(1, Lives.Lives);
        Assert.Equal(Time.Provider.GetUtcNow(), Time.UtcNow);
        AssertSame(before, ReadWhatIsLeft(), passedMs: 30 * Minute);
        Pass(TimeSpan.FromDays(1));
        Assert.Equal(RewardedContinueAllowance.MaxUses, RewardedContinueAllowance.UsesLeft);
    }

    [Theory]
    [InlineData(-3)]
    [InlineData(-24 * 400)]
    public void What_is_bought_while_the_clock_is_behind_remains_and_the_time_away_has_passed(int hours)
    {
        Lives.DebugRemoveLife();
        Lives.DebugRemoveLife();
        Reboot(TimeSpan.FromHours(1), clockSetBy: TimeSpan.FromHours(hours));
        Grant(GameResourceType.BarrageUnlimited, 60);
        SetClock(TimeSpan.FromHours(-hours));
        RunEverything();
        Assert.Equal(5, Lives.Lives);
        Assert.InRange(PreLevelUnlimitedApplier.RemainingMs(GameResourceType.BarrageUnlimited), 60 * Minute - Tolerance, 60 * Minute);
    }

    [Theory]
    [InlineData(-3, false)]
    [InlineData(-24 * 30, false)]
    [InlineData(-24 * 30, true)]
    [InlineData(24 * 30, true)]
    public void A_clock_that_is_set_for_good_changes_no_length(int hours, bool isRebooted)
    {
        BeginEverything();
        var before = ReadWhatIsLeft();
        string[] closed = [.. Features.Where(static feature => !feature.HasActiveEvent).Select(static feature => feature.FeatureKey)];
        SetClock(TimeSpan.FromHours(hours));
        RunEverything();
        if (isRebooted) Reboot();
        Pass(TimeSpan.FromMinutes(20));
        AssertSame(before, ReadWhatIsLeft(), passedMs: 20 * Minute);
        Assert.Equal(closed, Features.Where(static feature => !feature.HasActiveEvent).Select(static feature => feature.FeatureKey));
    }

    [Fact]
    public void A_night_asleep_has_passed()
    {
        Lives.DebugClearLives();
        BeginEverything();
        var before = ReadWhatIsLeft();
        Sleep(TimeSpan.FromMinutes(100));
        RunEverything();
        AssertSame(before, ReadWhatIsLeft(), passedMs: 100 * Minute);
    }

    static void Grant(GameResourceType type, int amount) =>
        EconomyService.Instance.Grant(type, amount, EconomyTransaction.For("test", PaymentMethod.Free));

    /// <summary>All that this player can have at once.</summary>
    void BeginEverything()
    {
        Config.Set("RA_SessionCount", 5);
        Level = 91;
        PassFirstLevelOfLaunch();
        RunEverything();
        Grant(GameResourceType.InfiniteLives, 600);
        Grant(GameResourceType.BarrageUnlimited, 600);
        Grant(GameResourceType.TimedNoAds, 600);
        while (RewardedContinueAllowance.UsesLeft > 0) RewardedContinueAllowance.Consume();
        RunEverything();
    }

    static void RunEverything()
    {
        for (int i = 0; i < 3; i++)
        {
            foreach (var feature in Features) feature.Tick();
            RunFrames(1, 1.1);
        }
    }

    /// <summary>Milliseconds by name.</summary>
    static Dictionary<string, long> ReadWhatIsLeft()
    {
        long now = Time.UtcNow.ToUnixTimeMilliseconds();
        var left = Features.Where(static feature => feature.HasActiveEvent)
            .ToDictionary(static feature => feature.FeatureKey, static feature => feature.RemainingMs);
        var keys = new List<string>();
        Config.GetKeys(keys);
        foreach (string key in keys.Where(static key => !key.StartsWith("game_clock", StringComparison.Ordinal)))
        {
            string name = "";
            foreach (Match match in NameOrTime().Matches(Config.Get(key, "")!))
            {
                if (match.Value[0] == '"') name = match.Value;
                else if (long.Parse(match.Value, CultureInfo.InvariantCulture) - now is > 0 and var ms) left[key + name] = ms;
            }
        }

        return left;
    }

    static void AssertSame(Dictionary<string, long> before, Dictionary<string, long> after, long passedMs = 0)
    {
        Assert.True(before.Count > 20, $"Only {before.Count} things are running.");
        var wrong =
            from pair in before
            let expected = pair.Value - passedMs
            where expected > Tolerance && Math.Abs(after.GetValueOrDefault(pair.Key) - expected) > Tolerance
            select $"{pair.Key}: {TimeSpan.FromMilliseconds(expected)} became {TimeSpan.FromMilliseconds(after.GetValueOrDefault(pair.Key))}";
        Assert.Empty(wrong);
    }

    [GeneratedRegex("""
        "[^"]*"|(?<![\w.-])1\d{12}(?!\w)
        """)]
    private static partial Regex NameOrTime();
}
