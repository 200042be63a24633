using Core.Analytics;
using Core.LiveOps.Journey;

namespace Game.Tests.Events;

public sealed class JourneyServiceTests : LiveOpsTest
{
    const string OtherLadder =
        """{"journey_milestones":[{"id":"a","l":27,"r":[{"t":0,"a":7}]},{"id":"b","l":29,"r":[{"t":0,"a":30}]}]}""";

    static JourneyService Journey => JourneyService.Instance;

    /// <summary>Of a player who has been paid every rung up to that level.</summary>
    static int CoinsAt(int level) =>
        1000 + CoinsIn(Journey.Milestones.Where(rung => rung.UnlockLevel <= level).Select(static rung => rung.Rewards));

    static MetaBackgroundService Backgrounds => MetaBackgroundService.Instance;

    [Fact]
    public void Who_first_meets_the_journey_is_paid_silently_and_sees_only_later_rungs()
    {
        SettleAt(12);
        Assert.Equal((CoinsAt(12), 12, 0), (Coins, Journey.AnimatedThroughLevel, Journey.ClaimableCount));
        SettleAt(15);
        KillAndStart();
        Journey.SettleBacklog();
        Assert.Equal((CoinsAt(12), 1), (Coins, Journey.ClaimableCount));
    }

    [Theory]
    [InlineData("jm_015_coins", JourneyClaimResult.Success, 15)]
    [InlineData("jm_005_coins", JourneyClaimResult.AlreadyClaimed, 12)]
    [InlineData("jm_025_coins", JourneyClaimResult.NotReached, 12)]
    [InlineData("nothing", JourneyClaimResult.Invalid, 12)]
    public void Only_a_reached_and_unpaid_rung_pays(string id, JourneyClaimResult result, int paidLevel)
    {
        SettleAt(12);
        Level = 16;
        Assert.Equal((result, CoinsAt(paidLevel)), (Journey.TryClaim(id, isAutoClaim: false), Coins));
    }

    [Fact]
    public void A_claim_whose_state_was_lost_pays_nothing_the_second_time()
    {
        SettleAt(12);
        Level = 15;
        string? beforeClaim = Config.Get(JourneyService.StateKey, "");
        Journey.ClaimAllPending();
        Config.Set(JourneyService.StateKey, beforeClaim, ConfigFlags.Synced);
        QuitAndStart();
        Assert.Equal(JourneyClaimResult.Success, Journey.TryClaim("jm_015_coins", isAutoClaim: false));
        Assert.Equal(CoinsAt(15), Coins);
        Assert.Contains("was already applied", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_damaged_state_gives_a_warning_and_a_fresh_one()
    {
        Config.Set(JourneyService.StateKey, "{broken", ConfigFlags.Synced);
        Journey.OnPlayerSaveReset();
        Assert.Contains("Failed to load state", Assert.Single(TakeProblems()));
        Assert.Equal(JourneyState.NothingPaid, Journey.AnimatedThroughLevel);
    }

    [Fact]
    public void A_new_ladder_waits_for_the_screen_and_is_settled_only_up_to_where_it_was_adopted()
    {
        SettleAt(26);
        int before = Coins;
        Journey.HoldLadder();
        Config.Set(JourneyBundle.Key, OtherLadder);
        Level = 28;
        Assert.Equal(25, Journey.MilestoneCount);
        Journey.ReleaseLadder();
        SettleAt(30);
        Assert.Equal((2, before + 7, 1), (Journey.MilestoneCount, Coins, Journey.ClaimableCount));
    }

    [Fact]
    public void A_ladder_that_was_shorter_for_a_while_pays_nothing_twice()
    {
        SettleAt(30);
        int before = Coins;
        foreach (string ladder in new[] { """{"journey_milestones":[{"id":"a","l":7,"r":[{"t":0,"a":7}]}]}""", "" })
        {
            Config.Set(JourneyBundle.Key, ladder);
            Journey.RefreshLadder();
            SettleAt(30);
            Journey.ClaimAllPending();
        }

        Assert.Equal((25, before), (Journey.MilestoneCount, Coins));
    }

    [Fact]
    public void Its_life_is_reported_once()
    {
        Config.Set(JourneyBundle.Key, OtherLadder);
        SettleAt(2);
        SentEvents.Take();
        Level = 40;
        Journey.NotifyScreenOpened(OpenCause.Auto);
        Journey.ClaimAllPending();
        Journey.NotifyScreenClosed(animationFinished: true);
        Journey.NotifyScreenClosed(animationFinished: true);
        Level = 41;
        Assert.Equal(
            [
                "liveops_start", "user_joined_liveops", "liveops_step_reached", "liveops_step_reached", "liveops_start_popup_open",
                "liveops_step_completed", "liveops_step_completed", "liveops_completed", "liveops_start_popup_close_button_clicked",
            ],
            SentEvents.Take().Where(sent => sent.Contains("journey_v1") && sent.Split(' ')[0].Contains("liveops"))
                .Select(sent => sent.Split(' ')[0]));
    }

    [Theory]
    [InlineData("meta_meadow", MetaSelectResult.Success, "meta_meadow")]
    [InlineData("meta_harbour", MetaSelectResult.NotOwned, "meta_beach")]
    [InlineData("moon", MetaSelectResult.Unknown, "meta_beach")]
    public void A_background_can_be_selected_for_as_long_as_it_is_owned(string id, MetaSelectResult result, string selected)
    {
        Level = 30;
        Assert.Equal((result, selected), (Backgrounds.TrySelect(id), Backgrounds.SelectedId));
        Level = 29;
        Assert.Equal("meta_beach", Backgrounds.SelectedId);
    }

    static void SettleAt(int level)
    {
        Level = level;
        Journey.SettleBacklog();
        Journey.SettleSilentClaims();
    }
}
