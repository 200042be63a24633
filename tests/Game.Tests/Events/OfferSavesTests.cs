using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DartNight;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.StepOffer;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.LiveOps.WatchAndWinOffer;
using Core.LiveOps.WelcomeOffer;
using Core.Shop;
using Core.Shop.Data;

namespace Game.Tests.Events;

/// <summary>Running offers in the saves of earlier builds, which held neither goods nor the marks of their reports.</summary>
public sealed class OfferSavesTests : GameTest
{
    [Theory]
    [InlineData("plusone1", GameResourceType.Coin, null)]
    [InlineData("", GameResourceType.Coin, null)]
    [InlineData("plusone_old1", GameResourceType.Barrage, 3)]
    public void A_show_gets_its_paid_pack(string product, GameResourceType type, int? amount)
    {
        StartWith(OnePlusOneOfferService.StateKey, $"\"ProductId\":\"{product}\",");
        var first = OnePlusOneOfferService.Instance.PaidRewards[0];
        Assert.Equal((type, amount ?? Shipped("plusone1").Amount), (first.Type, first.Amount));
    }

    [Fact]
    public void A_welcome_offer_keeps_the_catalogues_package_whatever_the_document_says()
    {
        Config.Set("welcome_offer_config", """{"welcome_offer_rewards":[{"t":0,"a":70}]}""");
        StartWith(WelcomeOfferService.StateKey);
        Assert.Equal(Shipped("welcome").Amount, WelcomeOfferService.Instance.FindPinnedPackage("welcome")!.First().Amount);
    }

    [Fact]
    public void A_bought_progress_offer_still_owes_the_stages_that_it_had_reached()
    {
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 21;
        StartWith(
            ProgressOfferService.StateKey, "\"Purchased\":true,\"Progress\":7,\"ClaimedStages\":[1],\"StageGrantIds\":null,");
        Assert.Equal([0, 2], ProgressOfferService.Instance.GetClaimableStages());
    }

    [Theory]
    [InlineData(ProgressOfferService.StateKey)]
    [InlineData(OnePlusOneOfferService.StateKey)]
    [InlineData("dorvo_choice_offer_state")]
    [InlineData("dynamic_dorvo_choice_offer_state", ConfigFlags.NoSync)]
    [InlineData("watch_and_win_offer_state")]
    [InlineData(StepOfferService.StateKey)]
    public void A_start_that_was_never_reported_is_reported_once(string key, uint flags = ConfigFlags.Synced)
    {
        StartWith(key, flags: flags);
        Assert.Contains("migrated", Assert.Single(SentEvents.Take(), static sent => sent.StartsWith("offer_started")));
        KillAndStart();
        Assert.DoesNotContain(SentEvents.Take(), static sent => sent.StartsWith("offer_started"));
        TakeProblems();
    }

    [Fact]
    public void An_introduction_that_was_seen_is_remembered()
    {
        Config.Set("dart_night_start_seen", "old", ConfigFlags.Synced);
        Config.Set("road_runner_start_seen", "old", ConfigFlags.Synced);
        Config.Set(TroubleTrapEventController.StartSeenKey, "old", ConfigFlags.Synced);
        StartWith("dart_night_state");
        StartWith("road_runner_state");
        StartWith(TroubleTrapEventController.StateKey);
        StartWith(ProgressOfferService.StateKey, "\"IntroSeen\":true,");
        StartWith("dorvo_choice_offer_state", "\"AutoShown\":true,");
        StartWith("watch_and_win_offer_state", "\"Opened\":true,\"StartedSent\":true,");
        Assert.Equal([true, true, true, true, true, true],
            [
                DartNightService.Instance.IsIntroduced, RoadRunnerEventController.Instance.IsIntroduced,
                ProgressOfferService.Instance.IsIntroduced, DorvoChoiceOfferService.Instance.IsIntroduced,
                WatchAndWinOfferService.Instance.IsIntroduced, TroubleTrapEventController.Instance.IsIntroduced,
            ]);
        Assert.DoesNotContain(SentEvents.Take(), static sent => sent.StartsWith("offer_started") && sent.Contains("watch_and_win"));
        TakeProblems();
    }

    [Fact]
    public void An_introduction_of_a_former_day_or_stage_says_nothing_of_the_present_one()
    {
        Assert.Equal((true, false), (
            IsIntroduced<BrumoLeagueState>("""{"EventId":"b","StartSeenEventId":"b"}"""),
            IsIntroduced<BrumoLeagueState>("""{"EventId":"b","StartSeenEventId":"a"}""")));
        Assert.Equal((true, false), (
            IsIntroduced<PowerPlayState>("""{"StartPopupSerial":2,"StartPopupShownSerial":2}"""),
            IsIntroduced<PowerPlayState>("""{"StartPopupSerial":2,"StartPopupShownSerial":1}""")));
        Assert.Equal((true, false, false), (
            IsIntroduced<TowerTrapState>("""{"CycleId":"b","StartIntroCycleId":"b","StageIndex":1,"StartIntroStage":1}"""),
            IsIntroduced<TowerTrapState>("""{"CycleId":"b","StartIntroCycleId":"b","StageIndex":1,"StartIntroStage":0}"""),
            IsIntroduced<TowerTrapState>("""{"CycleId":"b","StartIntroCycleId":"a","StageIndex":1,"StartIntroStage":1}""")));
    }

    static bool IsIntroduced<T>(string save) where T : RoundState => LenientJson.Read<T>(save)!.IntroShown;

    static ShopReward Shipped(string product) => ShopProductRegistrar.FindRow(product)!.Rewards[0];

    void StartWith(string key, string members = "", uint flags = ConfigFlags.Synced)
    {
        long now = TimeUtility.UnixMilliseconds;
        Config.Set(key, $$"""{{{members}}"EventId":"old","StartMs":{{now}},"EndMs":{{now + 3_600_000}}}""", flags);
        QuitAndStart();
    }
}
