using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using Desktop.Store;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Engine.UI.Widgets;
using Game.Tests.Shop;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Accounts;

/// <summary>What a player has won, bought and still to get, while another account is played in between.</summary>
public sealed class ReturningAccountTests : SignInTest
{
    static StandInStore Store => (StandInStore)IAPService.Store!;

    static string AnalyticsId => AnalyticsManager.Instance.TalvenId;

    static TextInput SupportMessage => Hub.SupportTicketUI.Get<TextInput>()!;

    /// <param name="frames">How far the game gets with the returning account's save before it is killed.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(2)]
    [InlineData(8)]
    public void Progress_that_was_set_aside_outlasts_a_kill_while_it_is_restored(int frames)
    {
        string ownId = "";
        var (sandy, own) = VisitSandy(beforeSignIn: () => ownId = AnalyticsId);
        string sandysId = AnalyticsId;
        Server.GoAway();
        Open("second", isNew: false);
        (Level.Value, Coins.Value) = (31, 8888);
        Step();
        Server.Change(static state => state.RevokeSessions());
        Server.ComeBack();
        Until(() => Backend.PlayerId == own && IsInSync);
        Assert.Equal(ownId, AnalyticsId);

        SignIn("sandy");
        Accept();
        Until(() => Backend.PlayerId == sandy && Save.Load<int>("Int_CurrentLevel") == 31);
        for (; frames > 0; frames--) Step();
        Open("second", isNew: false);
        Until(() => Backend.PlayerId == sandy && !Login.IsBusy && IsInSync);
        Assert.Equal((31, 8888, 8888), (Level.Value, Coins.Value, CoinsOf(sandy)));
        Assert.Equal((sandysId, sandysId, ownId), (AnalyticsId, AnalyticsIdOf(sandy), AnalyticsIdOf(own)));
    }

    [Fact]
    public void A_player_whose_device_the_server_has_forgotten_finds_all_after_signing_in_again()
    {
        Open("first");
        SignIn("sandy");
        Finish();
        Sync();
        string sandy = Backend.PlayerId;
        Server.GoAway();
        Open("first", isNew: false);
        (Level.Value, Coins.Value) = (31, 8888);
        Step();
        Server.Change(static state =>
        {
            state.Devices.Clear();
            state.Sessions.Clear();
        });
        Server.ComeBack();
        Until(() => Backend.PlayerId != sandy && IsInSync);

        SignIn("sandy");
        Accept();
        Finish();
        Sync();
        Assert.Equal((sandy, 31, 8888), (Backend.PlayerId, Level.Value, Coins.Value));
    }

    /// <summary>In the first levels the menu is never seen without it.</summary>
    [Fact]
    public void The_own_game_comes_back_in_place_of_the_next_levels_card()
    {
        var (_, own) = VisitSandy();
        Server.GoAway();
        Open("second", isNew: false);
        Until(static () => UIController.Instance != null);
        Hub.ShowPlayPopup(true);
        Server.Change(static state => state.RevokeSessions());
        Server.ComeBack();
        Until(() => Backend.PlayerId == own && IsInSync);
        Assert.False(Hub.PlayPopup.IsShown);
    }

    [Fact]
    public void An_offer_that_a_guest_has_bought_is_as_new_for_the_devices_own_player()
    {
        Server.Change(static state => state.Shop = StorefrontTests.Parse(StorefrontTests.Deal));
        var (sandy, own) = VisitSandy();
        Until(static () => IAPService.Instance.IsProductAvailable("bundle1_a"));
        Server.Change(static state => state.RevokeSessions());
        Server.Faults.LeaveAfter("/auth/device");
        Server.CutConnections();
        Until(() => Backend.PlayerId == own);
        IAPService.Instance.BuyShopOffer(Backend.Shop!.Visible[0], null, null, null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        Assert.Equal(1, Backend.Shop.Offers[0].Purchases);

        Server.ComeBack();
        Until(() =>
        {
            Hub.CloseAllPopups();
            return IsInSync;
        });
        Rest();
        Assert.Equal((own, 0), (PlayerSaveService.OwnerId, Backend.Shop!.Offers[0].Purchases));

        SignIn("sandy");
        Accept();
        Finish();
        Rest();
        Assert.Equal((sandy, 1), (PlayerSaveService.OwnerId, Backend.Shop!.Offers[0].Purchases));
    }

    [Fact]
    public void A_message_to_support_waits_for_its_writer_and_is_read_by_no_other_player()
    {
        VisitSandy(beforeSignIn: () =>
        {
            Hub.SupportTicketUI.Show();
            SupportMessage.Text = "I am Anna, and my coins are gone";
            Hub.CloseAllPopups();
            Await(Save.ResetToRemoteWithLoadingAsync());
            Assert.NotEmpty(SupportMessage.Text);
        });
        Assert.Empty(SupportMessage.Text);
    }

    /// <param name="isVisit">The device keeps its own game, and a sign-out leads back to it.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_guests_payment_waits_for_whoever_can_still_get_it(bool isVisit)
    {
        var (sandy, own) = VisitSandy(isVisit, beforeSignIn: () =>
        {
            Store.Behaviour = StoreBehaviour.Defer;
            IAPService.Instance.Buy("coins1", null);
            Until(static () => !IAPService.Instance.IsPurchaseInFlight);
            Hub.CloseAllPopups();
            Sync();
        });
        Store.ApproveDeferred();
        Rest();
        Assert.Equal(SandyCoins + (isVisit ? 0 : 1000), Coins.Value);
        if (!isVisit) return;

        Login.LogoutAsync(Google).Forget();
        Finish();
        Rest();
        Assert.Equal((own, 2000, SandyCoins), (Backend.PlayerId, Coins.Value, CoinsOf(sandy)));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_payment_is_not_kept_for_an_account_that_the_server_has_replaced(bool isRestarted)
    {
        StartInSync();
        string before = Backend.PlayerId;
        Kill();
        Server.Change(static state =>
        {
            state.Accounts.Clear();
            state.Devices.Clear();
            state.Sessions.Clear();
        });
        Server.Faults.LeaveAfter("/auth/install");
        Start();
        Until(() => Backend.PlayerId != before);
        if (isRestarted) Start();
        Store.Behaviour = StoreBehaviour.Defer;
        Until(static () => IAPService.Instance.IsInitialized);
        IAPService.Instance.Buy("coins1", null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);

        Server.ComeBack();
        Sync();
        Store.ApproveDeferred();
        Rest();
        Assert.Equal(2000, Coins.Value);
    }

    [Fact]
    public void Goods_of_one_account_are_not_shown_in_another()
    {
        OfferSwitch();
        PaidUnseen.Add([new Reward(GameResourceType.Coin, 999)]);
        Accept();
        Finish();
        Sync();
        Assert.True(PaidUnseen.IsEmpty);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Of_a_deleted_account_nothing_stays_and_its_player_is_told(bool isPlaying)
    {
        Open("first");
        (Level.Value, Coins.Value) = (44, 98765);
        PlayerProfile.Name = "Marina";
        Sync();
        Server.Change(_ => Account.Player.Username = "Marina");
        Await(Backend.Leaderboards.GetGlobalPlayerBoardAsync(forceRefresh: true));
        Coins.Value++;
        string before = Backend.PlayerId;
        if (!isPlaying)
        {
            Server.GoAway();
            Step();
            Kill();
        }

        Server.Change(state =>
        {
            state.Accounts[before].Player.IsDeleted = true;
            state.Sessions.Clear();
        });
        Server.CutConnections();
        Server.ComeBack();
        if (!isPlaying) Open("first", isNew: false);
        Until(() => Backend.PlayerId != before && IsInSync && Hub.SignInResultUI.IsShown);
        Assert.Equal((1, 1000), (Level.Value, Coins.Value));

        Kill();
        var files = Directory.GetFiles(PathOf("first"), "*", SearchOption.AllDirectories);
        Assert.All(files, file => Assert.False(File.ReadAllText(file).Contains("Marina"), file));
        Assert.All(files, file => Assert.False(File.ReadAllText(file).Contains("98766"), file));
    }

    /// <summary>Sandy's game is played on the second device.</summary>
    (string Sandy, string Own) VisitSandy(bool isVisit = true, Action? beforeSignIn = null)
    {
        var accounts = OfferSwitch(beforeSignIn);
        if (isVisit) Server.Faults.RefuseNext("ClaimPhone", GameExceptions.IdentityToolNotAllowed);
        Accept();
        Finish();
        Sync();
        return accounts;
    }

    object? AnalyticsIdOf(string playerId) =>
        Server.Read(state => state.Accounts[playerId].Save!.Data.GetValueOrDefault("talven_id"));
}
