using Core.Boosters;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using Core.LiveOps.ChoiceOffers;
using Core.LiveOps.DailyReward;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using Core.LiveOps.DorvoChoiceOffer;
using Core.LiveOps.DynamicDorvoChoiceOffer;
using Core.LiveOps.OnePlusOneOffer;
using Core.LiveOps.PowerPlay;
using Core.LiveOps.ProgressOffer;
using Core.LiveOps.PushTheTempo;
using Core.LiveOps.RoadRunner;
using Core.LiveOps.StepOffer;
using Core.LiveOps.TowerTrap;
using Core.LiveOps.WatchAndWinOffer;
using Core.Lives;
using Core.Shop;
using Core.Shop.Data;
using Engine.Content;
using Engine.Loop;
using Engine.Maths;

namespace Game.Tests.Events;

/// <summary>
/// What events and offers are worth to somebody who plays for half an hour an evening, with the rivals, prizes and prices that we ship.
/// All is counted in coins, a booster at its price in the game. A failure lists what was earned.
/// </summary>
public sealed class EveningsTests : LiveOpsTest
{
    const int Weeks = 5;

    /// <summary>The coins that a round brings on average at least, with five and with ten wins an evening.</summary>
    static readonly (string Event, int OfFive, int OfTen)[] s_least =
    [
        (PowerPlayEventController.Key, 100, 350),
        (DartNightService.Key, 120, 350),
        (TowerTrapEventController.Key, 80, 150),
        (RoadRunnerEventController.Key, 250, 600),
        (BrumoLeagueService.Key, 200, 500),
        (DailyTaskService.Key, 800, 1200),
        (DailyRewardEventService.Key, 100, 100),
        (PushTheTempoService.Key, 500, 500),
    ];

    readonly Rng m_luck = new(7);

    /// <summary>By event and round.</summary>
    readonly Dictionary<(string Event, string Round), long> m_earned = [];

    static PowerPlayEventController Race => PowerPlayEventController.Instance;
    static DartNightService Darts => DartNightService.Instance;
    static TowerTrapEventController Tower => TowerTrapEventController.Instance;
    static RoadRunnerEventController Lighthouse => RoadRunnerEventController.Instance;
    static BrumoLeagueService Cup => BrumoLeagueService.Instance;
    static DailyTaskService Jobs => DailyTaskService.Instance;
    static DailyRewardEventService Cards => DailyRewardEventService.Instance;
    static PushTheTempoService Wheel => PushTheTempoService.Instance;

    /// <summary>How the player takes what each event has for them.</summary>
    static (ILiveOpsFeature Event, Action Claim)[] Claims =>
    [
        (Race, static () =>
        {
            Race.AcknowledgeResolve();
            Race.GrantWinReward();
        }),
        (Darts, static () =>
        {
            foreach (int step in Darts.GetClaimableSteps().ToArray()) Darts.ClaimStep(step);
            Darts.ClaimEndReward();
        }),
        (Tower, static () => Tower.SettleRun()),
        (Lighthouse, static () =>
        {
            foreach (int step in Lighthouse.ClaimableSteps.ToArray()) Lighthouse.ClaimStep(step);
        }),
        (Cup, Cup.FastForwardPendingResult),
        (Jobs, static () =>
        {
            foreach (var task in Jobs.Stages.SelectMany(static stage => stage.Tasks).ToArray()) Jobs.ClaimTask(task.Id);
            Jobs.CollectLightningRewards();
            if (Jobs.HasUnseenResults) Jobs.StartNextEvent();
        }),
        (Cards, static () =>
        {
            Cards.AcknowledgeResults();
            Cards.SelectCard(4);
            Cards.ConsumePendingRevealRewards();
        }),
        (Wheel, static () =>
        {
            if (Wheel.HasActiveEvent && Wheel.IsNextSpinFree) Wheel.CommitFreeSpin();
            Wheel.ClaimBankedRewards(isAutoClaim: false);
        }),
    ];

    [Theory]
    [InlineData(5)]
    [InlineData(10)]
    public void Most_rounds_of_every_event_bring_a_prize_that_is_worth_the_evening(int wins)
    {
        Level = 121;
        Config.Set("RA_SessionCount", 2);
        Cup.AcknowledgeIntro();
        for (int day = 0; day < 7 * Weeks; day++)
        {
            var morning = Time.UtcNow;
            MoveClock(TimeSpan.FromMinutes(8 * 60 + m_luck.Below(330))); // to somewhen between 18:00 and 23:30
            if (day % 9 != 4) PlayEvening(wins);
            MoveClock(morning + TimeSpan.FromDays(1) - Time.UtcNow);
        }

        foreach (var (each, _) in Claims) m_earned.Remove((each.FeatureKey, each.RoundId)); // which isn't over
        var rounds = m_earned.ToLookup(static entry => entry.Key.Event, static entry => entry.Value);
        string[] faults = [.. from claim in s_least
            let coins = rounds[claim.Event].DefaultIfEmpty().ToList()
            let least = wins == 5 ? claim.OfFive : claim.OfTen
            where coins.Average() < least || coins.Count(static each => each > 0) * 2 <= coins.Count
            select $"{claim.Event} doesn't bring {least} coins a round, or nothing in most"];
        Assert.True(faults.Length == 0, string.Join('\n', [.. faults, .. rounds.Select(static each =>
            $"{each.Key}: {each.Average():0} on average of {string.Join(", ", each)}")]));
    }

    /// <summary>With what the offer gives free, or for ordinary play, on top.</summary>
    [Fact]
    public void Whatever_is_bought_is_worth_more_than_the_coins_that_the_shop_sells_for_the_same_money()
    {
        List<ShopManifestEntry> packs =
            [.. ShopProductRegistrar.Rows.Where(static row => row.ProductId.StartsWith("coins")).OrderBy(static row => row.PriceUSD)];
        string[] faults = [.. from offer in Sold()
            let pack = packs.LastOrDefault(pack => pack.PriceUSD <= offer.Price) ?? packs[0]
            let coins = offer.Price / pack.PriceUSD * WorthOf(pack.Rewards)
            where offer.Worth <= coins
            select $"{offer.Name} for ${offer.Price:0.00}: {offer.Worth}, in the shop {coins:0}"];
        Assert.Empty(faults);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void Every_prize_of_the_wheel_is_worth_the_dearest_spin_and_the_free_spin_little_more(int slot)
    {
        const int CoinsPerDollar = 500;
        var config = PushTheTempoConfig.Get(slot);
        float floor = CoinsPerDollar * config.RoundProductIds.Max(static id => PriceOf(id!));
        var prizes = config.Tiles
            .Select(static tile => (Coins: WorthOf(tile!.ResourceType, tile.Amount), FirstWeight: tile.WeightAt(0))).ToList();
        Assert.All(prizes, prize => Assert.True(prize.Coins >= floor && prize.FirstWeight > 0));
        Assert.InRange(prizes.Sum(static p => p.Coins * p.FirstWeight) / prizes.Sum(static p => p.FirstWeight), floor, floor * 1.25);
    }

    [Fact]
    public void Every_ladder_of_prizes_rises()
    {
        var race = Race.Settings.Race;
        (string Name, IEnumerable<long> Worth)[] ladders =
        [
            ("race", new[] { 4, 3, 2, 1 }.Select(rank => WorthOf(race.GetRankReward(rank)))),
            ("darts", DartNightConfig.Settings.Steps.Select(static step => WorthOf(step.Rewards))),
            ("darts by rank", DartNightConfig.Settings.RankRewards.Reverse().Select(static rank => WorthOf(rank.Rewards ?? []))),
            ("castle", Enumerable.Range(0, Tower.Config.StageCount).Select(static stage => (long)Tower.Config.GetGrandPrizePot(stage))),
            ("lighthouse", RoadRunnerSettings.Current.Steps.Select(static step => WorthOf(step.Rewards))),
            ("savings", ProgressOfferConfig.Settings.Stages.Select(static stage => WorthOf(stage.Rewards))),
            ("cinema", WatchAndWinOfferConfig.GetSteps().Select(static step => WorthOf(step!.ToShopRewards()))),
            .. DailyTaskConfig.Settings.Weeks.Select(static (week, i) =>
                ($"jobs of week {i + 1}", DailyTaskSettings.BuildThresholds(week).Select(static each => WorthOf(each.Rewards ?? [])))),
        ];
        Assert.All(ladders, static ladder => Assert.True(ladder.Worth.SequenceEqual(ladder.Worth.Order()),
            $"{ladder.Name}: {string.Join(", ", ladder.Worth)}"));
    }

    static IEnumerable<(string Name, float Price, long Worth)> Sold()
    {
        foreach (var row in ShopProductRegistrar.Rows.Where(static row => row.IsSpecialOffer || row.IsWelcomeOffer))
            yield return (row.ProductId, row.PriceUSD, WorthOf(row.Rewards));
        var kit = ShopProductRegistrar.Rows.Find(static row => row.IsWelcomeOffer)!;
        yield return ("kit at the full price", kit.PriceUSD / 0.3f, WorthOf(kit.Rewards));
        foreach (var pair in Assets.Load<OnePlusOneOfferPackConfig>("features/one-plus-one-offer/Packs").Variants)
            yield return (pair.ProductId, PriceOf(pair.ProductId), WorthOf([.. RewardsOf(pair.ProductId), .. pair.FreeRewards]));

        ChoiceOfferGoods[] choices =
        [
            DorvoChoiceOfferConfig.Goods,
            .. DynamicDorvoChoiceOfferConfig.ConfiguredVariantIds().Select(DynamicDorvoChoiceOfferConfig.GetGoods),
        ];
        foreach (var choice in choices)
        {
            foreach (string product in choice.Packages.Select(static package => package.ProductId).Append(choice.BuyAllProductId))
                yield return (product, PriceOf(product), WorthOf(choice.RewardsFor(product)));
        }

        var steps = StepOfferConfig.Settings.Steps;
        for (int i = 0; i < steps.Count; i++)
        {
            if (steps[i].ProductId is { Length: > 0 } product)
            {
                var free = steps.Skip(i + 1).TakeWhile(static step => step.Kind == StepOfferRewardKind.Free);
                yield return (product, PriceOf(product), WorthOf(free.Prepend(steps[i]).SelectMany(static step => step.Rewards)));
            }
        }

        // Three wins are enough, and all of the track for the price that is struck through. With less than the price they go on.
        var track = ProgressOfferConfig.Settings.Stages;
        float price = PriceOf(ProgressOfferService.Instance.ProductId);
        var reached = track.Where(static stage => stage.TargetWins <= 3);
        var guaranteed = track.Take(ProgressOfferService.Instance.GuaranteedStages);
        yield return ("savings with three wins", price, WorthOf(reached.SelectMany(static stage => stage.Rewards)));
        yield return ("savings that are over", price, WorthOf(guaranteed.SelectMany(static stage => stage.Rewards)));
        yield return ("savings at the full price", 2 * price - 0.01f, 1 + WorthOf(track.SelectMany(static stage => stage.Rewards)));
    }

    static float PriceOf(string product) => ShopProductRegistrar.FindRow(product)!.PriceUSD;

    static List<ShopReward> RewardsOf(string product) => ShopProductRegistrar.FindRow(product)!.Rewards;

    static long WorthOf(IEnumerable<ShopReward> rewards) => rewards.Sum(static reward => WorthOf(reward.Type, reward.Amount));

    static long WorthOf(IEnumerable<Reward> rewards) => rewards.Sum(static reward => WorthOf(reward.Type, reward.Amount));

    /// <summary>Unlimited lives are counted in minutes.</summary>
    static long WorthOf(GameResourceType type, long amount) =>
        Assets.Load<BoosterPurchaseConfig>("features/boosters/PurchaseConfig").TryGet(type, out int count, out int price)
            ? amount * price / count
            : type switch { GameResourceType.Coin => amount, GameResourceType.InfiniteLives => 5 * amount, _ => 0 };

    static long Wealth() => Enum.GetValues<GameResourceType>().Sum(static type => WorthOf(type, type == GameResourceType.InfiniteLives
        ? (LifeService.Instance.UnlimitedRemainingMs + LifeService.Instance.PendingUnlimitedMs) / TimeSpan.MillisecondsPerMinute
        : EconomyService.Instance.GetBalance(type)));

    static void Join()
    {
        Race.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
        Tower.Join(TowerTrapEventController.JoinSource.StartPopup);
        Darts.AcknowledgeStart();
        Darts.Join("manual");
        Jobs.MarkStartIntroShown();
    }

    /// <summary>Levels are lost as often as they are meant to be, and events are joined after the first of them.</summary>
    void PlayEvening(int wins)
    {
        BeginLaunch();
        TakePrizes();
        double minutesALevel = 30 / (1.4 * wins);
        while (wins > 0)
        {
            LevelListeners.Tell(static listener => listener.OnLevelStarted(Level));
            if (LiveOpsSessionPhase.IsInitial) PassFirstLevelOfLaunch();
            MoveClock(TimeSpan.FromMinutes(minutesALevel));
            RunFrames(1);
            var difficulty = LevelDifficultyResolver.Resolve(Level);
            float chance = difficulty switch { LevelDifficulty.Normal => 0.78f, LevelDifficulty.Hard => 0.6f, _ => 0.4f };
            if (m_luck.Value < chance)
            {
                Topple();
                WinLevel(Level, difficulty, isFirstTry: m_luck.Value < chance);
                wins--;
            }
            else LevelListeners.Tell(static listener => listener.OnLevelLost(FailCause.Fail));
            TakePrizes();
            Join();
        }
    }

    static void Topple()
    {
        Dictionary<ObstacleType, int> toys = [];
        var database = Assets.Load<BatchWinDebugRefs>(BatchWinDebugRefs.ResourcePath).EntityDatabase;
        int count = LevelObstacleCounter.Count(Level, database, toys, out _);
        toys[ObstacleType.None] = count - toys.Values.Sum();
        foreach (var (type, number) in toys) LevelListeners.Tell(listener => listener.OnObstaclesCleared(type, number));
        LevelProgression.Resolve(Level, out string? collection, out int index);
        int balls = LevelLoaderService.LoadData(collection, index)!.MoveCount;
        for (int ball = 0; ball < balls; ball++) LevelListeners.Tell(static listener => listener.OnMoveUsed());
    }

    void TakePrizes()
    {
        foreach (var (feature, claim) in Claims)
        {
            feature.Tick();
            if (feature.RoundId is not { Length: > 0 } round) continue;
            long before = Wealth();
            claim();
            m_earned[(feature.FeatureKey, round)] = m_earned.GetValueOrDefault((feature.FeatureKey, round)) + Wealth() - before;
        }
    }
}
