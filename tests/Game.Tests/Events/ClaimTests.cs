using Core.Economy;
using Core.Gameplay;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.Journey;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.StepOffer;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.TroubleTrap;
using Core.LiveOps.WatchAndWinOffer;
using Core.LiveOps.WelcomeBack;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Game.Tests.Events;

/// <summary>Each claim of an event or offer, with a game that is killed in the middle of it.</summary>
public sealed class ClaimTests : LiveOpsTest
{
    const string OnePrize = """{"push_the_tempo_tiles":[{"t":0,"a":70,"w":[1]}]}""";
    const string OneCard = """{"daily_reward_cards":[{"t":0,"a":70,"w":1}""" + NoCard + NoCard + NoCard + NoCard + NoCard + NoCard
        + NoCard + NoCard + "]}";
    const string NoCard = """,{"t":0,"a":1,"w":0}""";

    [Fact]
    public void A_daily_card()
    {
        Config.Set("RA_SessionCount", 2);
        Config.Set("daily_reward_config", OneCard);
        Start(35, DailyRewardEventService.Instance.Tick);
        ClaimPaysOnceWheneverKilled(static () => DailyRewardEventService.Instance.SelectCard(2));
    }

    [Fact]
    public void A_daily_task_and_the_milestones()
    {
        Start(41, DailyTaskService.Instance.Tick);
        DailyTaskService.Instance.MarkStartIntroShown();
        DailyTaskService.Instance.AddCounter("win_count", 5, AnnouncementSource.None);
        Give(GameResourceType.Lightning, 135);
        ClaimPaysOnceWheneverKilled(static () =>
        {
            DailyTaskService.Instance.ClaimTask("dt_s0_t1_passlevel_2");
            DailyTaskService.Instance.CollectLightningRewards();
        });
    }

    [Theory]
    [InlineData(0)]
    [InlineData(9)]    // over
    public void The_prizes_of_the_darts(int days)
    {
        Start(55, static () => DartNightService.Instance.Join("manual"));
        Give(GameResourceType.DartToken, 24);
        QuitAndStart(TimeSpan.FromDays(days));
        ClaimPaysOnceWheneverKilled(static () =>
        {
            DartNightService.Instance.ClaimStep(0);
            DartNightService.Instance.ClaimEndReward();
        });
    }

    /// <summary>A prize that was paid isn't shown once more.</summary>
    [Fact]
    public void The_end_of_a_night_of_darts()
    {
        Start(55, static () => DartNightService.Instance.Join("manual"));
        Give(GameResourceType.DartToken, 24);
        QuitAndStart(TimeSpan.FromDays(9));
        ArrivesOnceWheneverKilled(
            static () => DartNightService.Instance.ClaimEndReward(),
            static () => $"{Possessions()}, {DartNightService.Instance.GetEndRewards().Count} prizes to claim");
    }

    [Fact]
    public void A_rung_of_the_journey()
    {
        Start(12, JourneyService.Instance.SettleBacklog);
        JourneyService.Instance.SettleSilentClaims();
        Level = 16;
        ArrivesOnceWheneverKilled(
            static () => JourneyService.Instance.TryClaim("jm_015_coins", isAutoClaim: false),
            static () => $"{Possessions()}, {JourneyService.Instance.ClaimableCount} rungs to claim");
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]    // over
    public void A_chest_of_the_streak_ladder(int days)
    {
        Start(25, RoadRunnerEventController.Instance.Tick);
        ILevelListener ladder = RoadRunnerEventController.Instance;
        for (int i = 0; i < 2; i++) ladder.OnLevelWon(new LevelWin { Level = 25, AttemptId = "" });
        QuitAndStart(TimeSpan.FromDays(days));
        ClaimPaysOnceWheneverKilled(static () =>
        {
            RoadRunnerEventController.Instance.ClaimStep(0);
            RoadRunnerEventController.Instance.ClaimPendingEndRewards();
        });
    }

    [Fact]
    public void A_prize_of_the_race()
    {
        Start(38, PowerPlayEventController.Instance.Tick);
        PowerPlayEventController.Instance.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
        PowerPlayEventController.Instance.DebugAdjustScore(99);
        QuitAndStart(TimeSpan.FromHours(2));
        ClaimPaysOnceWheneverKilled(static () =>
        {
            PowerPlayEventController.Instance.AcknowledgeResolve();
            PowerPlayEventController.Instance.GrantWinReward();
        });
    }

    [Fact]
    public void The_bank_of_the_wheel()
    {
        Config.Set("push_the_tempo_config_1", OnePrize);
        long now = TimeUtility.UnixMilliseconds;
        MoveClock(TimeSpan.FromMilliseconds(PushTheTempoConfig.Get(0).GetWindow(now).NextStartMs - now));
        Start(45, PushTheTempoService.Instance.Tick);
        ClaimPaysOnceWheneverKilled(static () =>
        {
            if (PushTheTempoService.Instance.IsNextSpinFree) PushTheTempoService.Instance.CommitFreeSpin();
            PushTheTempoService.Instance.ClaimBankedRewards(isAutoClaim: false);
        });
    }

    [Fact]
    public void A_stage_of_the_tower()
    {
        Start(80, TowerTrapEventController.Instance.Tick);
        TowerTrapEventController.Instance.Join(TowerTrapEventController.JoinSource.Debug);
        for (int win = 0; win < 9; win++) TowerTrapEventController.Instance.OnLevelWon(80);
        ClaimPaysOnceWheneverKilled(static () => TowerTrapEventController.Instance.SettleRun());
    }

    [Fact]
    public void A_share_of_the_pot()
    {
        TroubleTrapEventController.DebugKeepOpen = true;
        Start(80, TroubleTrapEventController.Instance.Tick);
        TroubleTrapEventController.Instance.Join();
        for (int i = 0; i < 9; i++) TroubleTrapEventController.Instance.OnLevelWon(80 + i);
        ClaimPaysOnceWheneverKilled(static () => TroubleTrapEventController.Instance.GrantReward());
    }

    [Fact]
    public void The_prize_of_a_league_week()
    {
        long now = TimeUtility.UnixMilliseconds;
        MoveClock(TimeSpan.FromMilliseconds(BrumoLeagueConfig.GetSchedule().Resolve(now).NextStartMs - now + 3_600_000));
        Start(66, BrumoLeagueService.Instance.Tick);
        BrumoLeagueService.Instance.DebugAddPoints(1000);
        QuitAndStart(TimeSpan.FromDays(7));
        ClaimPaysOnceWheneverKilled(static () =>
        {
            Start(66, BrumoLeagueService.Instance.Tick);
            for (int i = 0; i < 2; i++)
            {
                BrumoLeagueService.Instance.AcknowledgeResultsScreen();
                BrumoLeagueService.Instance.AcknowledgeRewardsPopup(isAutoClaim: false);
                BrumoLeagueService.Instance.AcknowledgeFinishPopup(isAutoClaim: false);
            }
        });
    }

    [Fact]
    public void The_comeback_gift()
    {
        QuitAndStart(TimeSpan.FromDays(7));
        var rewards = WelcomeBackService.Instance.GetPendingRewards();
        ClaimPaysOnceWheneverKilled(() => WelcomeBackService.Instance.ClaimPendingReward(rewards));
    }

    [Fact]
    public void The_bank_of_the_videos()
    {
        Start(17, WatchAndWinOfferService.Instance.Tick);
        for (int i = 0; i < 2; i++)
        {
            WatchAndWinOfferService.Instance.BeginAd("attempt", null);
            WatchAndWinOfferService.Instance.RegisterAdWatched();
        }

        ClaimPaysOnceWheneverKilled(static () => WatchAndWinOfferService.Instance.ClaimBankedRewards(isAutoClaim: false));
    }

    [Fact]
    public void A_free_step()
    {
        MoveClock(TimeSpan.FromMilliseconds(StepOfferService.Instance.NextWindowStartMs - TimeUtility.UnixMilliseconds));
        Start(31, StepOfferService.Instance.Tick);
        ClaimPaysOnceWheneverKilled(static () => StepOfferService.Instance.ClaimFreeStep(0, isAutoClaim: false));
    }

    [Fact]
    public void A_stage_of_the_savings()
    {
        Start(21, ProgressOfferService.Instance.Tick);
        for (int i = 0; i < 6; i++) ProgressOfferService.Instance.OnLevelWon(21);
        ProgressOfferService.Instance.OnPurchaseGranted(new PurchaseDelivery { ProductId = "progress", GrantId = "a" });
        ClaimPaysOnceWheneverKilled(static () => ProgressOfferService.Instance.ClaimStage(0));
    }

    [Fact]
    public void The_free_half_of_a_pair()
    {
        long now = TimeUtility.UnixMilliseconds;
        MoveClock(TimeSpan.FromMilliseconds(OnePlusOneOfferConfig.GetSchedule().Resolve(now).NextStartMs - now));
        Start(45, OnePlusOneOfferService.Instance.Tick);
        OnePlusOneOfferService.Instance.DebugSimulatePurchase();
        ClaimPaysOnceWheneverKilled(static () => OnePlusOneOfferService.Instance.ClaimFree());
    }

    static void Start(int level, Action tick)
    {
        Level = level;
        PassFirstLevelOfLaunch();
        tick();
    }

    static void Give(GameResourceType type, int amount) =>
        EconomyService.Instance.Grant(type, amount, EconomyTransaction.For("test", PaymentMethod.Free));
}
