using Desktop.Store;
using DorvoBrumo.IAP;
using Game.Tests.Accounts;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Shop;

/// <summary>A purchase whose payment waits, times whatever can happen to the buyer's account before the store answers.</summary>
public sealed class BuyerTests : SignInTest
{
    const string Product = "coins1";
    const int Coins1 = 1000;

    public enum Answer { Paid, PaidTwice, Refused }

    /// <summary>Guests play an account that is linked to no provider.</summary>
    public enum Meanwhile
    {
        GuestPlaysOn, GuestIsKilled, GuestLinksAccount, GuestOpensOtherAccount, GuestIsDeleted, PlaysOn, IsKilled, SignsOut,
        BeginsNewGame, PlaysElsewhere, PlaysElsewhereUnnoticed, IsDeleted, IsDeletedUnseen,
    }

    public static IEnumerable<object[]> All =>
        from meanwhile in Enum.GetValues<Meanwhile>() from answer in Enum.GetValues<Answer>() select new object[] { meanwhile, answer };

    static StandInStore Store => (StandInStore)IAPService.Store!;

    [Theory]
    [InlineData(Meanwhile.GuestOpensOtherAccount, Answer.Paid)]
    [InlineData(Meanwhile.SignsOut, Answer.PaidTwice)]
    public void Whoever_has_paid_gets_the_goods_once(Meanwhile meanwhile, Answer answer) => BuyAndLeave(meanwhile, answer);

    [Theory]
    [Trait("Category", "Long")]
    [MemberData(nameof(All))]
    public void Whoever_has_paid_gets_the_goods_once_whatever_happens(Meanwhile meanwhile, Answer answer) =>
        BuyAndLeave(meanwhile, answer);

    /// <summary>The goods are in the buyer's save on the server, while the store still holds the payment.</summary>
    [Theory]
    [Trait("Category", "Long")]
    [InlineData(Meanwhile.GuestIsKilled)]
    [InlineData(Meanwhile.GuestLinksAccount)]
    [InlineData(Meanwhile.SignsOut)]
    [InlineData(Meanwhile.BeginsNewGame)]
    [InlineData(Meanwhile.PlaysElsewhere)]
    [InlineData(Meanwhile.PlaysElsewhereUnnoticed)]
    public void What_a_full_disk_hasnt_taken_is_paid_to_its_buyer_once(Meanwhile meanwhile)
    {
        OpenAccount(meanwhile);
        string buyer = Backend.PlayerId;
        var before = Balances();
        string disk = FillDisk();
        Buy(StoreBehaviour.Accept);
        Meet(meanwhile, buyer);
        Directory.Delete(disk);
        if (meanwhile == Meanwhile.PlaysElsewhereUnnoticed) Server.CutConnections();
        Rest();
        if (meanwhile is Meanwhile.SignsOut or Meanwhile.BeginsNewGame) ComeBack(meanwhile);
        Rest();
        Open("second", isNew: false);
        Rest();
        Assert.Equal([(buyer, Coins1)], Gains(before));
        Assert.True(Store.Receipts.All.Single().IsFinished);
        TakeProblems();
    }

    public static IEnumerable<object[]> Moments => Enumerable.Range(0, 40).Select(static moment => new object[] { moment });

    /// <summary>The guest's game stays with the guest's account, and a purchase that waits goes along to the other.</summary>
    [Theory]
    [Trait("Category", "Long")]
    [MemberData(nameof(Moments))]
    public void An_approval_in_the_middle_of_a_switch_is_paid_to_one_account(int moment)
    {
        OfferSwitch(() => Buy(StoreBehaviour.Defer));
        var before = Balances();
        Store.Behaviour = StoreBehaviour.Accept;
        Accept();
        for (int step = 0; step < moment; step++) Step(0.02);
        Store.ApproveDeferred();
        Finish();
        Rest();
        var gains = Gains(before);
        Assert.Equal(Coins1, Assert.Single(gains).Coins);
        Assert.All(Store.Receipts.All, static receipt => Assert.True(receipt.IsFinished));
        Open("second", isNew: false);
        Rest();
        Assert.Equal(gains, Gains(before));
        TakeProblems();
    }

    /// <summary>The record of the purchase reaches the server only when another account is played.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_a_new_player_has_bought_is_not_paid_to_the_next_account_too(bool isOffline)
    {
        Open("first");
        SignIn("sandy");
        Finish();
        Sync();
        string sandy = Backend.PlayerId;
        if (isOffline) Server.GoAway();
        Open("second", isNew: !isOffline);
        Level.Value = 2;
        Store.Behaviour = StoreBehaviour.Accept;
        IAPService.Instance.Buy(Product, null);
        UntilWithoutRecords(static () => !IAPService.Instance.IsPurchaseInFlight);

        Server.ComeBack();
        UntilWithoutRecords(() => Backend.IsConnected && IsInSync);
        var before = Balances();
        string own = Backend.PlayerId;
        Server.Change(state =>
        {
            state.Devices.Values.Single(device => device.PlayerId == own).PlayerId = sandy;
            state.Sessions.Clear();
        });
        Server.CutConnections();
        UntilWithoutRecords(() => Backend.PlayerId == sandy);
        Server.Faults.Clear();
        Hub.CloseAllPopups(); // the other account's game waits until the player has
        Rest();
        Assert.Empty(Gains(before));
        TakeProblems();

        void UntilWithoutRecords(Func<bool> isSo) => Until(() =>
        {
            Server.Faults.CrashNext("SaveIAPRecords");
            return isSo();
        });
    }

    void BuyAndLeave(Meanwhile meanwhile, Answer answer)
    {
        string own = OpenAccount(meanwhile);
        string buyer = Backend.PlayerId;
        Buy(StoreBehaviour.Defer);
        var before = Balances();

        Meet(meanwhile, buyer);
        string receiver = meanwhile switch
        {
            Meanwhile.GuestOpensOtherAccount or Meanwhile.GuestIsDeleted or Meanwhile.IsDeleted => Backend.PlayerId,
            Meanwhile.IsDeletedUnseen => own,
            _ => buyer,
        };
        bool isWaiting = meanwhile is Meanwhile.SignsOut or Meanwhile.BeginsNewGame or Meanwhile.IsDeletedUnseen;
        Respond(answer, isLaterRun: meanwhile is Meanwhile.GuestIsKilled or Meanwhile.IsKilled);
        if (meanwhile == Meanwhile.PlaysElsewhereUnnoticed) Server.CutConnections();
        Rest();
        List<(string, int)> sold = answer == Answer.Refused ? [] : [(receiver, Coins1)];
        Assert.Equal(isWaiting ? [] : sold, Gains(before));
        if (isWaiting)
        {
            // The store sells the product to the others all the same.
            Buy(StoreBehaviour.Accept);
            Assert.Equal([(Backend.PlayerId, Coins1)], Gains(before));
            before = Balances();
            ComeBack(meanwhile);
        }

        Open("second", isNew: false);
        Rest();
        Assert.Equal(sold, Gains(before));
        Assert.Equal(receiver, Backend.PlayerId);
        Assert.All(Store.Receipts.All, static receipt => Assert.True(receipt.IsFinished));
        TakeProblems();
    }

    /// <returns>The second device's own account.</returns>
    string OpenAccount(Meanwhile meanwhile)
    {
        var (_, own) = OfferSwitch();
        if (meanwhile <= Meanwhile.GuestIsDeleted)
        {
            Hub.CloseAllPopups();
        }
        else
        {
            // Otherwise the device becomes the account's own.
            if (meanwhile is Meanwhile.SignsOut or Meanwhile.IsDeletedUnseen)
                Server.Faults.RefuseNext("ClaimPhone", GameExceptions.IdentityToolNotAllowed);
            Accept();
        }

        Finish();
        Sync();
        return own;
    }

    void Meet(Meanwhile meanwhile, string buyer)
    {
        switch (meanwhile)
        {
            case Meanwhile.GuestIsKilled or Meanwhile.IsKilled:
                Open("second", isNew: false);
                break;
            case Meanwhile.GuestLinksAccount:
                SignIn("finn");
                break;
            case Meanwhile.GuestOpensOtherAccount:
                SignIn("sandy");
                Accept();
                break;
            case Meanwhile.SignsOut:
                SignOut();
                break;
            case Meanwhile.BeginsNewGame:
                SignOut();
                SignIn("finn");
                Accept();
                break;
            case Meanwhile.PlaysElsewhere:
                Server.WriteSave(buyer, "level", 9);
                Server.CutConnections();
                Until(static () => Level.Value == 9);
                break;
            case Meanwhile.PlaysElsewhereUnnoticed:
                Server.WriteSave(buyer, "level", 9);
                return;
            case Meanwhile.GuestIsDeleted or Meanwhile.IsDeleted or Meanwhile.IsDeletedUnseen:
                Server.Change(state =>
                {
                    state.Accounts[buyer].Player.IsDeleted = true;
                    state.Sessions.Clear();
                });
                Server.CutConnections();
                Until(() => Backend.PlayerId != buyer);
                break;
        }

        Finish();
        Rest();
    }

    void ComeBack(Meanwhile meanwhile)
    {
        if (meanwhile == Meanwhile.BeginsNewGame)
        {
            SignOut();
        }
        else if (meanwhile == Meanwhile.SignsOut)
        {
            SignIn("sandy");
            Accept();
            Finish();
        }
        else
        {
            Clock.Advance(TimeSpan.FromDays(366));
        }
    }

    void Buy(StoreBehaviour store)
    {
        Store.Behaviour = store;
        IAPService.Instance.Buy(Product, null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        Rest();
    }

    void SignOut()
    {
        Login.LogoutAsync(Google).Forget();
        Finish();
    }

    /// <param name="isLaterRun">The store reports it at the next start.</param>
    void Respond(Answer answer, bool isLaterRun)
    {
        Store.Behaviour = isLaterRun ? StoreBehaviour.Never
            : answer == Answer.PaidTwice ? StoreBehaviour.Twice : StoreBehaviour.Accept;
        if (answer == Answer.Refused) Store.DeclineDeferred();
        else Store.ApproveDeferred();
        if (!isLaterRun) return;
        Step(1);
        Open("second", isNew: false);
    }

    protected override void Rest()
    {
        base.Rest();
        Hub.CloseAllPopups();
    }

    Dictionary<string, int> Balances() => Server.Read(static state => state.Accounts.ToDictionary(
        static account => account.Key, static account => account.Value.SavedNumber("Int_Coin")));

    /// <summary>A new account begins with a thousand coins.</summary>
    List<(string Player, int Coins)> Gains(Dictionary<string, int> before) =>
        [.. Balances().Select(account => (account.Key, account.Value - before.GetValueOrDefault(account.Key, 1000)))
            .Where(static gain => gain.Item2 != 0)];
}
