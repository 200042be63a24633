using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using Desktop.Store;
using DorvoBrumo.IAP;
using Engine.Loop;
using Engine.UI.Widgets;

namespace Game.Tests.Shop;

/// <summary>
/// Buys in the shop, from the tap to the end of the reveal, until it is killed. The store's receipts say what it must own.
/// </summary>
static class ShoppingProgram
{
    public const string Argument = "shop-until-killed";

    static readonly ManualTimeProvider s_clock = new(new DateTimeOffset(2026, 1, 5, 10, 0, 0, TimeSpan.Zero));

    static UIController Hub => UIController.Instance!;

    static IReadOnlyList<ReceiptBook.Receipt> Receipts => ((StandInStore)IAPService.Store!).Receipts.All;

    public static void Run(string dataFolder)
    {
        App.DataFolder = dataFolder;
        GameTest.StartGame(s_clock);
        Variable.Get<IntVariable>("Int_CurrentLevel").Value = 12;
        Scenes.Load(UIController.SceneName, SceneLoadMode.Alone);
        Until(static () => UIController.Instance != null && IAPService.Instance.IsInitialized);
        while (true)
        {
            Check();
            Hub.ShowShopUI(true);
            Click(Hub.ShopUI.Existing!.FindBelow(Receipts.Count % 2 == 0 ? "bundle1" : "coins1")!, "m_purchaseButton");
            Console.WriteLine("tapped: " + Receipts.Count);
            s_clock.Advance(TimeSpan.FromSeconds(IAPService.StoreCallDelaySeconds));
            Console.WriteLine("paying");
            Until(static () => Hub.PurchaseCompletedUI.IsShown);
            Click(Hub.PurchaseCompletedUI.Existing!, "m_actionButton");
            Click(Hub.ShopResults.Existing!, "m_claimButton");
            Console.WriteLine("claimed");
            Until(static () => !Hub.ShopResults.IsShown);
        }
    }

    static void Check()
    {
        var rows = Receipts.Select(static receipt => ShopProductRegistrar.FindRow(receipt.ProductId)!).ToList();

        // The menu's other features give away some coins, but never as many as the smallest pack holds.
        long unexplained = EconomyService.Instance.GetBalance(GameResourceType.Coin) - 1000 - Paid(GameResourceType.Coin);
        if (unexplained is < 0 or >= 1000) Console.WriteLine($"LOST: {unexplained} coins too many");
        Expect("rockets", 3 + Paid(GameResourceType.Piercing), EconomyService.Instance.GetBalance(GameResourceType.Piercing));
        Expect("finished transactions", rows.Count, Receipts.Count(static receipt => receipt.IsFinished));
        Expect("purchases in the history", rows.Count, IAPService.Instance.History.PurchaseCount);

        long Paid(GameResourceType type) => rows.Sum(row => row.GetRewardAmount(type));

        static void Expect(string what, long expected, long found)
        {
            if (found != expected) Console.WriteLine($"LOST: {found} instead of {expected} {what}");
        }
    }

    static void Click(SceneObject screen, string name)
    {
        var button = screen.FindBelow(name)!.Get<Button>()!;
        Until(() => button.Interactable);
        button.Click();
    }

    static void Until(Func<bool> isDone)
    {
        for (int frame = 0; !isDone(); frame++)
        {
            if (frame > 2000) throw new TimeoutException("The purchase is stuck.");
            s_clock.Advance(TimeSpan.FromSeconds(1 / 30.0));
            FrameLoop.RunFrame(1 / 30.0);
        }
    }
}
