using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using Engine.Loop;

namespace Game.Tests.Backend;

/// <summary>
/// Something happens to one file of a saved game, and then the player goes on: wins and buys offline, starts again, and connects.
/// Nothing that was shown as won or bought is gone, and nothing comes twice.
/// </summary>
public sealed class DamagedFileTests : OnlineTest
{
    const string Product = "coins3";
    const int ProductCoins = 6000, Prize = 10;
    const int OldLevel = 18, PlayedLevel = 30, OtherLevel = 44;

    public static TheoryData<string> All =>
        ["held", "read-only", "missing", "empty", "cut", .. Enumerable.Range(0, 10).Select(static tenth => $"changed at {tenth}0 %")];

    [Theory]
    [InlineData("default.json", "changed at 50 %")]
    [InlineData("default.json", "missing")]
    [InlineData("persistent_jobs.db", "changed at 30 %")]
    public void Whatever_happens_to_a_file_costs_the_player_nothing(string file, string fault)
    {
        var game = PlayOffline();
        Check(game, game.Files.Keys.Single(name => Path.GetFileName(name) == file), fault);
    }

    [Theory]
    [Trait("Category", "Long")]
    [MemberData(nameof(All))]
    public void Whatever_happens_to_any_file_costs_the_player_nothing(string fault)
    {
        var game = PlayOffline();
        var failures = new List<string>();
        foreach (string file in game.Files.Keys.Where(file => fault != "held" || CanStartWhileHeld(file)).Order())
        {
            try { Check(game, file, fault); }
            catch (Exception e) { failures.Add($"{file}: {e.Message}"); }
        }

        Assert.True(failures.Count == 0, string.Join('\n', failures));
    }

    /// <summary>The player is told to close the other program first.</summary>
    static bool CanStartWhileHeld(string file) => !file.EndsWith(".db") && file != "preferences.json";

    /// <summary>A game that was in sync at level 18, and has come to level 30 since, with a purchase.</summary>
    SavedGame PlayOffline()
    {
        Start();
        (Level.Value, Coins.Value) = (OldLevel, 4321);
        Sync();
        var account = Account;
        Server.GoAway();
        Start();
        Level.Value = PlayedLevel - 1;
        WinAndBuy();
        int coins = Coins.Value;
        App.Shutdown();
        Kill();
        var files = Directory.GetFiles(App.DataFolder, "*", SearchOption.AllDirectories)
            .ToDictionary(path => Path.GetRelativePath(App.DataFolder, path), File.ReadAllBytes);
        return new SavedGame(files, coins, account, account.Save, account.LastUpdateId);
    }

    void Check(SavedGame game, string file, string fault)
    {
        for (int isPlayedElsewhere = 0; isPlayedElsewhere < 2; isPlayedElsewhere++)
        {
            Kill();
            Server.GoAway();
            Server.Change(_ =>
            {
                (game.Account.Save, game.Account.LastUpdateId) = (game.Save, game.LastUpdateId);
                game.Account.Purchases.Clear();
            });
            if (isPlayedElsewhere == 1) Server.WriteSave(game.Account.Player.Id!, "level", $"{OtherLevel}");
            Directory.Delete(PathOf(Device), recursive: true);
            KilledGame.Restore(game.Files, PathOf(Device));

            using (Break(Path.Combine(PathOf(Device), file), fault))
            {
                Start();
                Step();
                Assert.Equal((PlayedLevel, game.Coins), (Level.Value, Coins.Value));
                WinAndBuy();
                Kill();
            }

            Start();
            Step();
            int coins = game.Coins + Prize + ProductCoins;
            Assert.Equal((PlayedLevel + 1, coins), (Level.Value, Coins.Value));
            Server.ComeBack();
            Sync();
            int level = isPlayedElsewhere == 1 ? OtherLevel : PlayedLevel + 1;
            Assert.Equal((level, level), (Level.Value, Account.SavedNumber("level")));
            if (isPlayedElsewhere == 0) Assert.Equal((coins, coins), (Coins.Value, CoinsOnServer));
        }

        TakeProblems();
    }

    static IDisposable? Break(string path, string fault)
    {
        byte[] bytes = File.ReadAllBytes(path);
        switch (fault)
        {
            case "held": return new FileStream(path, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            case "read-only": File.SetAttributes(path, FileAttributes.ReadOnly); break;
            case "missing": File.Delete(path); break;
            case "empty": File.WriteAllBytes(path, []); break;
            case "cut": File.WriteAllBytes(path, bytes[..(bytes.Length * 9 / 10)]); break;
            default:
                if (bytes.Length > 0) bytes[bytes.Length * int.Parse(fault.Split(' ')[2]) / 100] ^= 0x15;
                File.WriteAllBytes(path, bytes);
                break;
        }

        return null;
    }

    void WinAndBuy()
    {
        Level.Value++;
        EconomyService.Instance.Grant([new(GameResourceType.Coin, Prize)],
            EconomyTransaction.For("test", PaymentMethod.Free).WithGrant($"level{Level.Value}"));

        int coins = Coins.Value;
        IAPService.Instance.Buy(Product, null);
        Until(() => Coins.Value != coins && !IAPService.Instance.IsPurchaseInFlight);
        Assert.Equal(coins + ProductCoins, Coins.Value);
    }

    sealed record SavedGame(
        Dictionary<string, byte[]> Files, int Coins, Server.Account Account,
        ZarederIdeve.Contracts.Communication.HubDtos.PlayerSave? Save, string? LastUpdateId);
}
