using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using Engine.Loop;
using Game.Tests.UI;

namespace Game.Tests.Shop;

/// <summary>Purchases whose goods the disk doesn't take at first. The player has them all the same.</summary>
public sealed class FullDiskTests : HubTest
{
    static (long Coins, bool IsFinished) State =>
        (EconomyService.Instance.GetBalance(GameResourceType.Coin), Store.Receipts.All.Any(static receipt => receipt.IsFinished));

    [Fact]
    public void The_player_is_thanked_when_there_is_room()
    {
        string disk = FillDisk();
        Buy();
        Assert.Equal(((2000, false), false), (State, Hub.PurchaseCompletedUI.IsShown));
        MakeRoom(disk);
        Assert.Equal(((2000, true), true), (State, Hub.PurchaseCompletedUI.IsShown));
        TakeProblems();
    }

    [Fact]
    public void A_purchase_arrives_once_whenever_the_game_is_killed() => ArrivesOnceWheneverKilled(
        () =>
        {
            string disk = FillDisk();
            Buy();
            MakeRoom(disk);
        },
        static () => $"{Possessions()}, {State}, {IAPService.Instance.History.PurchaseCount} in the history");

    [Fact]
    public void A_purchase_needs_no_room_for_any_record()
    {
        const string FullDevice = "/dev/full";
        if (!File.Exists(FullDevice)) return;
        App.Shutdown();
        StartAgain();
        string[] databases = [.. new[] { "shop_purchase_state", "persistent_jobs", "iap_grants", "iap_purchases" }
            .Select(static name => Path.Combine(App.DataFolder, "db", "v7", name + ".db"))];
        foreach (string database in databases)
        {
            File.Delete(database);
            File.CreateSymbolicLink(database, FullDevice);
        }

        KillAndStart();
        OpenMenu();
        string disk = FillDisk();
        Buy();
        RunSeconds(1);
        Assert.Equal(((2000, false), false), (State, Hub.PurchaseProgress.IsShown));

        StartAgain();
        foreach (string database in databases) File.Delete(database);
        Directory.Delete(disk);
        KillAndStart();
        Assert.Equal((2000, true), State);
        TakeProblems();
    }

    void Buy()
    {
        IAPService.Instance.Buy("coins1", null);
        WaitForStore();
    }

    void MakeRoom(string disk)
    {
        Directory.Delete(disk);
        for (int i = 0; i < 3; i++)
        {
            MoveClock(TimeSpan.FromSeconds(10));
            AwaitDelivery();
        }
    }
}
