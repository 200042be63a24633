using Core.Lives;
using DorvoBrumo.IAP;

namespace Game.Tests.Backend;

/// <summary>What one player has done on one machine survives whatever happens on the other, and to the server.</summary>
public sealed class OnePlayerTests : OnlineTest
{
    [Fact]
    public void Opening_the_game_elsewhere_takes_nothing_that_was_won_offline()
    {
        StartWithTwoDevices();
        Server.GoAway();
        Start("first");
        (Level.Value, Coins.Value) = (31, 8888);
        Step();
        Kill();
        Server.ComeBack();
        StartInSync("second");
        StartInSync("second");
        Assert.Equal(18, Level.Value);

        StartInSync("first");
        Assert.Equal((31, 8888, 31, 8888), (Level.Value, Coins.Value, Account.SavedNumber("level"), CoinsOnServer));
        StartInSync("second");
        Assert.Equal((31, 8888), (Level.Value, Coins.Value));
    }

    [Fact]
    public void A_win_counts_while_the_other_device_shows_the_menu()
    {
        StartWithTwoDevices();
        StartInSync("first");
        Server.WriteSave(Backend.PlayerId, "mon_sessions", 9);
        Server.WriteSave(Backend.PlayerId, "Int_LivesCount", 4);

        // An event that was over has paid its reward there, and pays it here as well.
        Server.WriteSave(Backend.PlayerId, "Int_Coin", 4500);
        Level.Value = 19;
        Sync();
        Assert.Equal((19, 19, 5), (Level.Value, Account.SavedNumber("level"), Account.SavedNumber("Int_LivesCount")));
        Assert.Equal(4321, CoinsOnServer);
        Assert.False(Save.IsSwitchResetPending);
    }

    [Fact]
    public void An_hour_from_a_device_whose_clock_is_ahead_lasts_an_hour_here()
    {
        StartWithTwoDevices();
        Kill();
        var error = TimeSpan.FromDays(400);
        (Clock.WallClockOffset, Server.ClockOffset) = (error, -error);
        StartInSync("first");
        LifeService.Instance.DebugGrantUnlimitedMinutes(60);
        Sync();
        Kill();
        (Clock.WallClockOffset, Server.ClockOffset) = (default, default);
        StartInSync("second");
        Assert.InRange(LifeService.Instance.UnlimitedRemainingMs / 60_000.0, 50, 60);
    }

    [Fact]
    public void A_purchase_on_a_young_account_arrives_though_only_its_record_was_sent()
    {
        Start();
        Until(static () => Backend.IsConnected);
        string player = Backend.PlayerId;
        while (Server.Read(state => state.Accounts[player].Purchases.Count) == 0)
        {
            if (!IAPService.Instance.IsPurchaseInFlight && IAPService.Instance.History.PurchaseCount == 0)
                IAPService.Instance.Buy("coins3", null);
            Step();
        }

        Kill();
        var account = Server.Read(state => state.Accounts[player]);
        Assert.True(account.Save!.Data.ContainsKey("iap_seeded"));
        Server.WriteSave(player, "Int_Coin", 1000);
        Server.WriteSave(player, "iap_applied", "");
        Server.Change(state => state.JoinNextInstallTo = player);
        StartInSync("second");
        Until(static () => Coins.Value == 7000);
        Sync();
        StartInSync("first");
        Assert.Equal((7000, 7000), (Coins.Value, CoinsOnServer));
    }

    /// <param name="wonThen">How many levels are won while the disk takes nothing.</param>
    /// <param name="isFullForLong">Also when the game ends.</param>
    [Theory]
    [InlineData(20, true, false)]
    [InlineData(0, true, false)]
    [InlineData(0, false, false)]
    [InlineData(20, true, true)]
    [InlineData(0, true, true)]
    public void What_a_full_disk_doesnt_take_is_kept_by_the_server(int wonThen, bool isFullForLong, bool isPlayedElsewhere)
    {
        StartWithTwoDevices();
        StartInSync("first");
        Until(static () => IAPService.Instance.IsInitialized);
        string disk = FillDisk();
        Level.Value += wonThen;
        IAPService.Instance.Buy("coins3", null);
        Until(static () => Coins.Value == 10_321 && !IAPService.Instance.IsPurchaseInFlight);
        Sync();
        if (!isFullForLong) Directory.Delete(disk);
        Coins.Value -= 21;
        Sync();
        Kill();
        if (isFullForLong) Directory.Delete(disk);

        if (isPlayedElsewhere)
        {
            StartInSync("second");
            Assert.Equal((18 + wonThen, 10_300), (Level.Value, Coins.Value));
            Coins.Value += 7;
            Sync();
        }

        int coins = isPlayedElsewhere ? 10_307 : 10_300;
        for (int start = 0; start < 2; start++)
        {
            StartInSync("first");
            for (int i = 0; i < 200; i++) Step();
            Sync();
            Assert.Equal((18 + wonThen, coins, coins), (Level.Value, Coins.Value, CoinsOnServer));
        }

        TakeProblems();
    }

    [Fact]
    public void What_the_server_knows_before_the_disk_does_is_finished_when_there_is_room()
    {
        StartWithTwoDevices();
        StartInSync("first");
        Until(static () => IAPService.Instance.IsInitialized);
        string disk = FillDisk();
        var delivered = new List<PurchaseDelivery>();
        IAPService.Instance.Delivered += delivered.Add;
        IAPService.Instance.Buy("coins3", null);
        Until(static () => IAPService.Instance.History.HasPurchased("coins3"));
        Assert.Empty(delivered);
        Directory.Delete(disk);
        Until(() => delivered.Count > 0);
        Sync();
        Assert.Single(Account.Purchases);
        StartInSync("second");
        for (int i = 0; i < 200; i++) Step();
        Assert.Equal(10_321, Coins.Value);
        TakeProblems();
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void Only_a_deleted_account_takes_the_game_with_it(bool isRunning, bool isDeleted)
    {
        StartInSync();
        (Level.Value, Coins.Value) = (18, 8888);
        Config.Set("player_name", "Marina", ConfigFlags.Synced);
        Sync();
        string before = Backend.PlayerId;
        if (!isRunning) Kill();
        Server.Change(state =>
        {
            if (isDeleted) state.Accounts[before].Player.IsDeleted = true;
            else state.Accounts.Clear();
            if (!isDeleted) state.Devices.Clear();
            state.Sessions.Clear();
        });
        Server.CutConnections();
        if (!isRunning) Start();

        Until(() => Backend.PlayerId != before && IsInSync);
        Assert.Equal(isDeleted ? (1, 1000) : (18, 8888), (Level.Value, Coins.Value));
        Assert.Equal(!isDeleted, Config.Get("player_name", "") == "Marina");
        Assert.Equal((Level.Value, Coins.Value), (Account.SavedNumber("level"), CoinsOnServer));
    }

    /// <summary>A game at level 18 on the first device, which the second one has joined.</summary>
    void StartWithTwoDevices()
    {
        Start("first");
        (Level.Value, Coins.Value) = (18, 4321);
        Sync();
        string player = Backend.PlayerId;
        Server.Change(state => state.JoinNextInstallTo = player);
        Kill();
        StartInSync("second");
    }
}
