using System.Text;
using Core.LiveOps.PushTheTempo;
using Core.Lives;
using Core.Shop;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

public sealed class PushTheTempoTests : LiveOpsTest
{
    const string MidweekKey = "push_the_tempo_config_1";

    static PushTheTempoService Wheel => PushTheTempoService.Instance;

    [Fact]
    public void What_we_ship_gives_no_warning()
    {
        Join();
        Wheel.Validate();
    }

    [Fact]
    public void A_faulty_document_is_reported_and_still_played()
    {
        Config.Set(MidweekKey, """
            {"push_the_tempo_end_day":-1, "push_the_tempo_end_hour":9, "push_the_tempo_round_products":["", "coins1"],
             "push_the_tempo_tiles":[null, {"t":0,"a":5,"w":[0]}]}
            """);
        Join();
        Wheel.Validate();
        Assert.True(Wheel.CommitFreeSpin());
        string problems = string.Join('\n', TakeProblems());
        Assert.All(
            ["has 2 tiles", "no valid reward", "never be drawn", "is empty", "'coins1' has no", "overlap", "drawing uniformly"],
            expected => Assert.Contains(expected, problems));
        Assert.True(Wheel.AreAllTilesWon);
    }

    [Fact]
    public void A_packed_document_sets_some_values_and_leaves_the_rest()
    {
        byte[] json = Encoding.UTF8.GetBytes("""{"push_the_tempo_start_day":9, "push_the_tempo_tiles":[]}""");
        Config.Set(MidweekKey, Convert.ToBase64String(CompressionUtility.Compress(json)));
        Assert.Equal("Tuesday 08:00 → Thursday 08:00 UTC", PushTheTempoConfig.Get(0).DescribeSchedule());
        Assert.Equal(14, PushTheTempoConfig.Get(0).Tiles.Count);
    }

    [Fact]
    public void The_draw_follows_the_weights_of_its_spin_however_large_they_are()
    {
        Join("""
            {"t":0,"a":1,"w":[2000000000,0]}, {"t":0,"a":2,"w":[2000000000,0]}, {"t":0,"a":3,"w":[1000000000]}, {"t":0,"a":4,"w":[0]}
            """);
        int[] wins = new int[4];
        for (int i = 0; i < 300; i++)
        {
            Wheel.DebugResetEvent();
            Wheel.CommitFreeSpin();
            wins[Wheel.GetTile(Wheel.PeekPendingPresentationTile())!.Amount - 1]++;
        }

        Assert.All(wins[..2], static count => Assert.InRange(count, 70, 170));
        Assert.InRange(wins[2], 20, 100);
        Assert.Equal(0, wins[3]);
        Assert.Single(Wheel.GetNextSpinWeights().Distinct(), static weight => weight > 0);
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(25, false)]    // over, but not settled
    [InlineData(25, true)]     // gone: it is carried to the weekend
    public void A_bought_spin_spins_once_whenever_it_comes(int hours, bool ticks)
    {
        Join();
        MoveClock(TimeSpan.FromHours(hours));
        if (ticks) Wheel.Tick();
        var delivery = PurchaseDelivery.Simulated("spin1");
        for (int i = 0; i < 2; i++)
        {
            ShopProductRegistrar.TryGrantCatalogueRow(delivery);
            KillAndStart();
        }

        MoveClock(TimeSpan.FromHours(72 - hours));
        PassFirstLevelOfLaunch();
        Wheel.Tick();
        Assert.Equal((1, 0), (Wheel.BankedRewardCount, Wheel.PendingPaidSpins));
        Assert.Equal(hours > 0 && ticks ? 1 : 0, TakeProblems().Count());
    }

    [Fact]
    public void An_emptied_board_is_paid_once_and_not_joined_again_until_the_next_window()
    {
        Join("""{"t":0,"a":10}, {"t":0,"a":200}, {"t":0,"a":3000}""");
        int before = Coins;
        Wheel.CommitFreeSpin();
        Wheel.ClaimBankedRewards(isAutoClaim: false);
        foreach (string product in new[] { "spin1", "spin2" })
        {
            Assert.Equal(product, Wheel.GetNextSpinProductId());
            Wheel.OnSpinPurchaseGranted(product, PurchaseDelivery.Simulated(product));
        }

        Wheel.Tick();
        Assert.True(Wheel.HasUnseenResults);
        Wheel.ClaimBankedRewards(isAutoClaim: false);
        KillAndStart();
        PassFirstLevelOfLaunch();
        Wheel.Tick();
        Assert.Equal((before + 3210, true), (Coins, Wheel.IsWaitingForNextStart));

        MoveClock(TimeSpan.FromDays(3));
        Wheel.Tick();
        Assert.Equal((1, true), (Wheel.Slot, Wheel.IsNextSpinFree));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_spin_that_is_paid_just_before_or_while_the_prizes_are_claimed_is_still_to_be_played(bool isBefore)
    {
        Join("""{"t":0,"a":10}, {"t":0,"a":10}, {"t":0,"a":10}""");
        int before = Coins;
        Wheel.CommitFreeSpin();
        Wheel.ConsumePendingPresentation();
        if (!isBefore) Wheel.ParkPendingClaimRewards();
        Wheel.OnSpinPurchaseGranted("spin1", PurchaseDelivery.Simulated("spin1"));
        Wheel.ParkPendingClaimRewards();
        Assert.Equal(10, Assert.Single(Wheel.GetBankedRewardsAggregated()).Amount);
        Wheel.ClaimBankedRewards(isAutoClaim: false);
        Wheel.ConsumePendingClaimRewards();
        Assert.Equal((before + 10, 1, false), (Coins, Wheel.PendingPresentationCount, Wheel.IsClaimDue));

        Wheel.ConsumePendingPresentation();
        Assert.True(Wheel.IsClaimDue);
    }

    [Fact]
    public void A_board_is_not_settled_while_the_player_looks_at_it()
    {
        Join();
        Wheel.SetScreenOpen(true);
        Wheel.DebugEndEventNow();
        Assert.True(Wheel.HasEvent);
        Wheel.NotifyScreenClosed(animationFinished: true);
        Assert.False(Wheel.HasEvent);
    }

    [Fact]
    public void A_spin_that_waits_for_the_last_player_holds_up_no_claim_of_the_next()
    {
        Join();
        Wheel.OnSpinPurchaseGranted("spin1", PurchaseDelivery.Simulated("spin1"));
        Assert.False(Wheel.IsClaimDue);
        Wheel.OnPlayerSaveReset();
        Assert.True(Wheel.IsClaimDue);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_wheel_that_is_switched_off_has_paid_is_shown_before_its_minutes_run(bool isPaidByNextStart)
    {
        Join("""{"t":4,"a":60,"w":[1]}""");
        Wheel.CommitFreeSpin();
        Wheel.ParkPendingClaimRewards();
        Config.Set("push_the_tempo_enabled", false);
        if (isPaidByNextStart) QuitAndStart();
        Wheel.Tick();
        Assert.Equal((0, 60 * 60_000), (Wheel.OwedCount, LifeService.Instance.PendingUnlimitedMs));
        Assert.False(Wheel.HasPendingClaimReveal);
        Assert.Equal(60, Assert.Single(PaidUnseen.Take()).Amount);
    }

    [Fact]
    public void An_unfinished_claim_keeps_its_id()
    {
        Config.Set(PushTheTempoService.StateKey, """
            {"EventId":"x", "Board":[{"t":0,"a":0},{"t":0,"a":5},{"t":0,"a":70}], "WonTileIndices":[1,0,2],
             "LastClaimGrantId":"first", "LastClaimFrom":0, "LastClaimTo":1}
            """, ConfigFlags.Synced);
        Wheel.OnPlayerSaveReset();
        int before = Coins;
        SentEvents.Take();
        Wheel.ConsumePendingClaimRewards();
        Assert.Equal(before + 75, Coins);
        Assert.Contains(SentEvents.Take(), static sent => sent.Contains("bank_0_1") && sent.Contains("first"));
    }

    [Theory]
    [InlineData("1 1 1", "33.334% 33.333% 33.333%")]
    [InlineData("1 1 1 1 1 1 1", "14.29% 14.285% 14.285% 14.285% 14.285% 14.285% 14.285%")]
    [InlineData("1 999999", "0.0001% 99.999%")]
    [InlineData("0 5", "0% 100%")]
    [InlineData("0 0", "0% 0%")]
    public void Odds_add_up_and_hide_no_chance(string shares, string expected)
    {
        long[] numerators = [.. shares.Split(' ').Select(long.Parse)];
        List<string> texts = [];
        PushTheTempoProbabilityFormatter.Format(numerators, numerators.Sum(), texts);
        Assert.Equal(expected, string.Join(' ', texts));
    }

    [Theory]
    [InlineData(14, 9, -1, 42, 38)]
    [InlineData(14, 7, -1, 42, 36)]    // two and a half laps round to two
    [InlineData(5, 3, 0, 42, 43)]
    [InlineData(5, 0, 4, 0, 6)]        // never without a lap
    [InlineData(1, 0, -1, 42, 1)]
    public void The_light_ends_on_the_won_tile(int left, int target, int lastLanded, int wantedSteps, int lights)
    {
        int[] way = PushTheTempoChase.Plan([.. Enumerable.Range(0, left)], target, lastLanded, wantedSteps);
        Assert.Equal((lights, (lastLanded + 1) % left, target), (way.Length, way[0], way[^1]));
    }

    /// <summary>At the start of the next midweek window.</summary>
    void Join(string? tiles = null)
    {
        if (tiles != null) Config.Set(MidweekKey, $$"""{"push_the_tempo_tiles":[{{tiles}}]}""");
        long now = TimeUtility.UnixMilliseconds;
        MoveClock(TimeSpan.FromMilliseconds(PushTheTempoConfig.Get(0).GetWindow(now).NextStartMs - now));
        Level = 45;
        PassFirstLevelOfLaunch();
        Wheel.Tick();
    }
}
