using System.Globalization;
using Core.Economy;
using Core.Lives;
using Core.Shop.Data;

namespace Game.Tests.Economy;

/// <summary>
/// A small program that grants, buys, and loses and buys lives without pause until it is killed. It counts all of it in boosters,
/// so that its state can be verified. At its start it repeats the grants that it may already have received, as the game does when
/// in doubt.
/// </summary>
sealed class PayingProgram
{
    public const string Argument = "pay-until-killed";

    const int StartCoins = 1000;
    const int StartBoosters = 3;
    const int Gift = 10;
    const int Price = 7;
    const int LifePrice = 2;
    const int MaxLives = 5;

    /// <summary>How many already paid grants are repeated, in addition to all lost ones.</summary>
    const int AskedAgain = 10;

    static EconomyService Economy => EconomyService.Instance;

    static long Granted => Economy.GetBalance(GameResourceType.FairyDust) - StartBoosters;

    static long Bought => Economy.GetBalance(GameResourceType.BigBall) - StartBoosters;

    static long LivesLost => StartBoosters + Granted - Economy.GetBalance(GameResourceType.Piercing);

    static long LivesBought => Economy.GetBalance(GameResourceType.Barrage) - StartBoosters;

    public static void Run(string dataFolder, string lastAsked)
    {
        Engine.Loop.App.DataFolder = dataFolder;
        GameTest.StartGame(new Engine.Loop.ManualTimeProvider(Repeatable.Noon));
        int number = int.Parse(lastAsked, CultureInfo.InvariantCulture);
        Check("was killed");
        for (int i = Math.Max(1, (int)Bought - AskedAgain); i <= number; i++) Pay(i);
        if (Granted != number || Bought != number) Console.WriteLine($"LOST: {Granted} granted and {Bought} bought of {number}");
        while (LifeService.Instance.Lives < MaxLives) BuyLife();
        Console.WriteLine("found: " + number);

        while (true)
        {
            Console.WriteLine("asked: " + ++number);
            Pay(number);
            Economy.TrySpend([new(GameResourceType.Life, 1), new(GameResourceType.Piercing, 1)],
                EconomyTransaction.For("test", PaymentMethod.Free));
            NextFrame();
            BuyLife();
            NextFrame();
            Check("paid");
        }
    }

    static void Pay(int number)
    {
        Economy.Grant([new(GameResourceType.Coin, Gift), new(GameResourceType.FairyDust, 1), new(GameResourceType.Piercing, 1)],
            Because("grant", number));
        NextFrame();
        Economy.TryPurchase(GameResourceType.Coin, Price, [new(GameResourceType.BigBall, 1)], Because("purchase", number), out _);
        NextFrame();
    }

    /// <summary>The disk gets what a frame has left.</summary>
    static void NextFrame() => Engine.Loop.FrameLoop.RunFrame(1 / 60.0);

    static void BuyLife() => Economy.TryPurchase(
        GameResourceType.Coin, LifePrice, [new(GameResourceType.Life, 1), new(GameResourceType.Barrage, 1)],
        EconomyTransaction.For("test", PaymentMethod.Coins), out _);

    static void Check(string when)
    {
        long coins = Economy.GetBalance(GameResourceType.Coin);
        long expected = StartCoins + Gift * Granted - Price * Bought - LifePrice * LivesBought;
        if (coins != expected) Console.WriteLine($"LOST: {coins} instead of {expected} coins after it {when}");
        long lives = MaxLives - LivesLost + LivesBought;
        if (LifeService.Instance.Lives != lives)
            Console.WriteLine($"LOST: {LifeService.Instance.Lives} instead of {lives} lives after it {when}");
    }

    static EconomyTransaction Because(string what, int number) =>
        EconomyTransaction.For("test", PaymentMethod.Free).WithGrant(what + number.ToString(CultureInfo.InvariantCulture));
}
