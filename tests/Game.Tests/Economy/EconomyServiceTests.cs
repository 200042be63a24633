using Core.Economy;
using Core.Lives;
using Core.Shop.Data;
using Engine.Content;

namespace Game.Tests.Economy;

public sealed class EconomyServiceTests : GameTest
{
    const GameResourceType Coin = GameResourceType.Coin;
    const GameResourceType BigBall = GameResourceType.BigBall;
    const GameResourceType Moves = GameResourceType.Moves;
    const GameResourceType Life = GameResourceType.Life;

    static EconomyService Economy => EconomyService.Instance;

    static long Coins => Economy.GetBalance(Coin);

    [Fact]
    public void A_grant_is_paid_once_for_its_id_also_after_a_restart()
    {
        Assert.Equal(new GrantResult(true, null, "gift", true), Economy.Grant([new(Coin, 100), new(Coin, 50)], Because("gift")));
        KillAndStart();
        Assert.Equal(1150, Coins);
        Assert.Equal(new GrantResult(false, "duplicate", "gift", true), Economy.Grant(Coin, 150, Because("gift")));
        Assert.Equal(1150, Coins);
        Assert.Contains("was already applied", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Waiting_costs_no_memory()
    {
        Economy.Grant([new(GameResourceType.BarrageUnlimited, 10), new(GameResourceType.TimedNoAds, 10)], Because("time"));
        Economy.TrySpend(Life, 2, Because("level"));
        Assert.Equal(0, Enumerable.Range(0, 100).Min(static _ =>
        {
            RunFrames(1, 1.1); // the services poll once a second
            long before = GC.GetAllocatedBytesForCurrentThread();
            Economy.OnUpdate();
            LifeService.Instance.OnUpdate();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }));
    }

    public static TheoryData<Reward[], GrantResult, long> Grants => new()
    {
        { [new(Coin, 0), new(Coin, -5)], GrantResult.Nothing, 1000 },
        { [new(Coin, int.MaxValue), new(Moves, 3)], new(false, "unregistered", "id", true), int.MaxValue },
        { [new(Coin, long.MaxValue), new(Coin, 1)], new(false, "clamped", "id", true), int.MaxValue },
        { [new(Coin, 5), new(Life, 1)], new(false, "clamped", "id", true), 1005 }, // lives are full
    };

    [Theory, MemberData(nameof(Grants))]
    public void A_grant_says_what_it_could_not_give(Reward[] rewards, GrantResult result, long coins)
    {
        Assert.Equal(result, Economy.Grant(rewards, Because("id")));
        Assert.Equal(coins, Coins);
        TakeProblems();
    }

    public static TheoryData<Reward[], SpendResult, long> Spends => new()
    {
        { [new(Coin, 0)], SpendResult.NothingToPay, 1000 },
        { [new(BigBall, 1), new(Coin, 1001)], SpendResult.Failed, 1000 },
        { [new(Coin, 400), new(Coin, 600)], new(true, true, null, "id"), 0 },
        { [new(Coin, 400), new(Moves, 1)], new(true, false, "unregistered", "id"), 600 },
    };

    [Theory, MemberData(nameof(Spends))]
    public void A_price_is_paid_whole_or_not_at_all(Reward[] costs, SpendResult result, long coins)
    {
        Assert.Equal(result, Economy.TrySpend(costs, Because("id")));
        Assert.Equal(coins, Coins);
        TakeProblems();
    }

    [Theory]
    [InlineData(Coin, 900, BigBall, true, 100)]
    [InlineData(Coin, 0, BigBall, true, 1000)]
    [InlineData(Coin, 1001, BigBall, false, 1000)]
    [InlineData(Moves, 1, BigBall, false, 1000)] // nobody takes moves now
    [InlineData(Coin, 900, Moves, false, 1000)] // nobody gives moves now
    [InlineData(Coin, 900, Life, false, 1000)] // lives are full
    public void Nothing_is_charged_that_is_not_delivered(
        GameResourceType costType, long cost, GameResourceType goods, bool isBought, long coins)
    {
        Assert.Equal(isBought, Economy.TryPurchase(costType, cost, [new(goods, 1)], Because("purchase"), out var income));
        Assert.Equal((isBought, coins, isBought ? 4 : 3), (income.Applied, Coins, Economy.GetBalance(BigBall)));
        Assert.Equal((isBought ? 1 : 0) + (isBought && cost > 0 ? 1 : 0), SentEvents.Take().Length);

        // Asked again after a restart, the same purchase neither takes nor gives anything more.
        if (!isBought) return;
        KillAndStart();
        Economy.TryPurchase(costType, cost, [new(goods, 1)], Because("purchase"), out _);
        Assert.Equal((coins, 4), (Coins, Economy.GetBalance(BigBall)));
        TakeProblems();
    }

    [Fact]
    public void Every_change_is_reported_with_its_reasons()
    {
        var heard = new List<GameResourceType>();
        Economy.Changed += _ => throw new InvalidOperationException("broken view");
        Economy.Changed += heard.Add;
        var transaction = EconomyTransaction.For(EconomySources.Event("daily_task"), PaymentMethod.Ad).WithSourceId(12)
            .WithLiveOps("daily_task", "dt_1").WithGrant("id").AsRestore(true);
        Economy.TryPurchase(Coin, 30, [new(BigBall, 2), new(BigBall, 1)], transaction, out _);

        const string reasons = """
            "source":"event_daily_task","source_id":"12","payment":"ad","grant_id":"id","applied":1,"applied_reason":null,"restore":0,"liveops_name":"daily_task","liveops_id":"dt_1","offer_type":null,"offer_instance_id":null,"purchase_guid":null,"product_id":null,"game_guid":null
            """;
        Assert.Equal(["spending {\"spending_coin\":30," + reasons + "}", "income {\"income_big_ball\":3," + reasons + "}"],
            SentEvents.Take());
        Assert.Equal([Coin, BigBall], heard);
        Assert.Equal(["broken view", "broken view"], TakeProblems());
    }

    [Theory]
    [InlineData(null, 1000)] // nothing was kept there: what the player has stays
    [InlineData(250, 250)]
    public void An_old_balance_moves_once(int? old, long coins)
    {
        Directory.CreateDirectory(PathOf("old"));
        File.WriteAllText(PathOf("old/Economy.xml"), """
            <EconomyService><Currencies><Item type="Coin"
              balance="variables/Int_Coin" legacyConfigKey="OldCoins"/></Currencies></EconomyService>
            """);
        ContentFiles.AddFolder(Folder);
        var economy = Assets.Load<EconomyService>("old/Economy");
        if (old != null) Config.Set("OldCoins", old.Value);
        economy.OnCreate();
        Assert.Equal(coins, economy.GetBalance(Coin));

        Config.Set("OldCoins", 7);
        economy.OnCreate();
        Assert.Equal(coins, economy.GetBalance(Coin));
    }

    static EconomyTransaction Because(string grantId) => EconomyTransaction.For("test", PaymentMethod.Free).WithGrant(grantId);
}
