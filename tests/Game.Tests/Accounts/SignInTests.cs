using DorvoBrumo.Backend.Version;
using DorvoBrumo.IAP;
using DorvoBrumo.Social;
using Engine.Device;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Accounts;

public sealed class SignInTests : SignInTest
{
    readonly List<string> m_events = [];

    static bool IsAGateHeld => Login.IsBusy || Backend.SwitchInProgress || !Save.CanReset || Hub.FullScreenProgress.IsShown;

    [Theory]
    [InlineData("SocialSignIn", 0, "\"result\":\"success\"")]
    [InlineData("AcceptOffer", 0, "\"result\":\"success\"")]
    [InlineData("SocialSignIn", GameExceptions.ProviderVerificationUnavailable, "\"result\":\"success\"")]
    [InlineData("SocialSignIn", GameExceptions.ProviderCredentialInvalid, "\"fail_reason\":\"credential_invalid\"")]
    [InlineData("SocialSignIn", 15017, "\"fail_reason\":\"refused\",\"fail_detail\":\"15017\"")]
    [InlineData("AcceptOffer", GameExceptions.IdentityOfferNotFound, "\"fail_reason\":\"offer_expired\"")]
    public void A_link_survives_a_lost_answer_and_reports_a_refusal(string call, int refusal, string result)
    {
        Open("first");
        if (refusal == 0) Server.Faults.DropNextAnswer(call);
        else Server.Faults.RefuseNext(call, refusal);
        SignIn("sandy");
        Finish();

        Assert.Contains(result, Sent("social_login_result"));
        Assert.Equal(result.Contains("success"), Login.IsSignedInWith(Google) && Login.IsLinkedTo(Google));
        Assert.True(Hub.SignInResultUI.IsShown);
        Assert.False(IsAGateHeld || Logged("secret-of-"));
    }

    [Theory]
    [InlineData(GoogleSignInException.Canceled, null, "cancelled")]
    [InlineData(GoogleSignInException.Canceled, "Account REAUTH failed", "success")]
    public void Only_the_player_cancels_a_sign_in(string status, string? native, string result)
    {
        Open("first");
        GoogleKit.Failures.Enqueue((new AggregateException(new GoogleSignInException(status)), native));
        SignIn("sandy");
        Finish();

        Assert.Contains($"\"result\":\"{result}\"", Sent("social_login_result"));
    }

    [Theory]
    [InlineData(null)]
    [InlineData("UpdatePlayerSave")]
    [InlineData("AcceptOffer")]
    [InlineData("AckAccountSwitch")]
    [InlineData("ClaimPhone")]
    public void A_switch_keeps_both_games_whichever_answer_is_lost(string? lost)
    {
        var (sandy, own) = OfferSwitch();
        Coins.Value = 4321;
        if (lost != null) Server.Faults.DropNextAnswer(lost);
        Accept();
        Finish();
        // Unless the server has confirmed the save, the switch is refused; the player tries again.
        if (Backend.PlayerId == own)
        {
            Assert.Equal("UpdatePlayerSave", lost);
            Assert.False(IsAGateHeld);
            Sync();
            SignIn("sandy");
            Accept();
            Finish();
        }

        AssertSwitched(sandy, own, 4321);
    }

    [Theory]
    [InlineData("AcceptOffer")]
    [InlineData("2/4")]
    [InlineData("4/4")]
    [InlineData("Reset to remote save starting")]
    public void A_switch_that_is_killed_is_finished_by_the_next_start(string moment)
    {
        var (sandy, own) = OfferSwitch();
        Coins.Value = 4321;
        if (moment == "AcceptOffer") Server.Faults.DropNextAnswer(moment);
        int linesBefore = LinesWith(moment);
        Accept();
        Until(() => LinesWith(moment) > linesBefore);
        Open("second", isNew: false);
        Until(() => Backend.PlayerId == sandy && !Login.IsBusy);

        AssertSwitched(sandy, own, 4321);
    }

    [Fact]
    public void Linked_providers_are_reported_in_their_fixed_order()
    {
        StartInSync();
        foreach (string provider in (string[])["facebook", "apple", "google"]) Backend.NoteProviderLinked(provider);
        SocialLoginAnalytics.OnSaveProgressShown([]);
        Assert.Matches("linked_json.*apple.*google.*facebook", Sent("social_login_view_open"));
    }

    [Fact]
    public void A_switch_to_the_save_of_a_newer_build_is_finished_and_reported_after_the_update()
    {
        var (sandy, own) = OfferSwitch();
        Coins.Value = 4321;
        Server.Change(state => state.Accounts[sandy].Save!.UpdateRequired = true);
        Accept();
        Finish();
        Assert.True(Login.IsHeldForUpdate);
        Assert.False(Hub.SignInResultUI.IsShown);

        Server.Change(state => state.Accounts[sandy].Save!.UpdateRequired = false);
        Preferences.SetInt(ForcedUpdateService.NewerSaveBuildKey, ForcedUpdateService.Instance.CurrentBuild - 1);
        Preferences.Save();
        Open("second", isNew: false);
        Until(() => Logged("Sent the account_switch"));

        AssertSwitched(sandy, own, 4321);
        Assert.Contains($"\"from_player_id\":\"{own}\",\"to_player_id\":\"{sandy}\"", Sent("account_switch"));
    }

    [Fact]
    public void What_is_won_and_bought_while_the_answer_to_a_switch_is_lost_stays_with_its_account()
    {
        var (sandy, own) = LoseSwitchAnswer();
        Assert.False(IsAGateHeld);
        Assert.Equal(own, Backend.PlayerId);

        int before = Coins.Value;
        IAPService.Instance.Buy("coins1", null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        int paid = Coins.Value - before;
        Hub.CloseAllPopups();
        Hub.ShowShopUI(true);
        Server.ComeBack();
        Until(() => Logged("Resuming lost switch"));
        Sync();

        // It waits until nothing can be won any more.
        Assert.Equal((own, false), (Backend.PlayerId, IsAGateHeld));
        Coins.Value = 5555;
        Hub.ShowShopUI(false);
        Until(() => Backend.PlayerId == sandy && !Login.IsBusy);

        AssertSwitched(sandy, own, 5555);
        Assert.True(paid > 0);
        Assert.Equal((1, 0), (PurchasesOf(own), PurchasesOf(sandy)));
    }

    [Fact]
    public void What_the_server_never_takes_stays_with_its_account()
    {
        var (_, own) = LoseSwitchAnswer();
        ComeBackWithUnsavedCoins(static () => !Backend.Auth!.IsSwitchAnswerPending);
        Finish();
        Sync();

        Assert.Equal((own, 5555, false), (Backend.PlayerId, Coins.Value, IsAGateHeld));
    }

    [Fact]
    public void A_newer_switch_takes_the_place_of_one_that_was_postponed()
    {
        var (sandy, own) = LoseSwitchAnswer();
        ComeBackWithUnsavedCoins(() => Logged("resumed switch leaves was not sent"));
        Hub.ShowShopUI(true);
        Server.Change(static state => state.Sessions.Single(static each => each.PendingSwitch != null).PendingSwitch!.SwitchId = "newer");
        Server.CutConnections();
        Until(() => Logged("Resuming lost switch newer"));
        for (int i = 0; i < 200; i++) Step(); // the pause before the older one's next try
        Hub.ShowShopUI(false);
        Until(() => Backend.PlayerId == sandy && !Login.IsBusy);

        AssertSwitched(sandy, own, 5555);
        Assert.True(Logged("Switch newer"));
    }

    [Fact]
    public void Without_the_server_a_switch_and_a_sign_in_end_with_a_word_to_the_player()
    {
        var (_, own) = OfferSwitch();
        Server.GoAway();
        Until(() => !Backend.IsConnected);
        Coins.Value = 4321;
        Accept();
        Finish();
        Assert.Contains("\"fail_detail\":\"pending_updates\"", Sent("social_login_result"));
        SignIn("sandy");
        Finish();
        Assert.Contains("\"fail_reason\":\"backend_offline\"", Sent("social_login_result"));
        Assert.False(IsAGateHeld);

        Server.ComeBack();
        Sync();
        Assert.Equal((own, 4321), (Backend.PlayerId, CoinsOnServer));
    }

    [Fact]
    public void A_question_that_is_taken_away_declines_the_offer()
    {
        var (_, own) = OfferSwitch();
        Hub.CloseAllPopups();
        Finish();
        Until(() => Server.Read(state => state.Offers.Count == 0));

        Assert.Contains("\"cancel_stage\":\"switch_confirm\"", Sent("social_login_result"));
        Assert.Equal(own, Backend.PlayerId);
        Assert.False(IsAGateHeld);
    }

    [Theory]
    [InlineData(true, "home")]
    [InlineData(false, "loaded")]
    public void The_own_game_is_given_up_only_after_a_warning(bool isWarned, string kind)
    {
        // While the current account is linked to a provider, the offer shows no warning.
        OfferSwitch(() =>
        {
            if (!isWarned) Server.Change(_ => Account.Player.SocialAuth!.Providers!["apple"] = new("somebody"));
        });
        var own = Account;
        Server.Change(_ => own.Player.SocialAuth!.Providers!.Clear());
        Accept();
        Finish();

        Assert.Equal(kind, Backend.Session.AuthSessionKind);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(false, false)]
    public void A_guest_who_signs_out_leaves_all_progress_with_the_account(bool isExpected, bool losesAnswer)
    {
        var (sandy, own) = OfferSwitch();
        Server.Faults.RefuseNext("ClaimPhone", GameExceptions.IdentityToolNotAllowed);
        Accept();
        Finish();
        Sync();
        if (!isExpected) Backend.Session.SetSignedInProviders(["google"], "home");
        if (losesAnswer) Server.Faults.DropNextAnswer("SignOutProvider");
        Coins.Value = 8888;
        Login.LogoutAsync(Google).Forget();
        Finish();

        Assert.Equal((own, 1000, 8888), (Backend.PlayerId, Coins.Value, CoinsOf(sandy)));
        Assert.Contains("\"ended_session\":1", Sent("sign_in_method_signed_out"));
        Assert.False(IsAGateHeld || Login.IsSignedInWith(Google));
    }

    /// <param name="hasOtherDevicePlayed">Then the account's save is further, and wins as on any other device.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_guest_won_offline_before_the_session_ended_waits_for_their_return(bool hasOtherDevicePlayed)
    {
        var (sandy, own) = OfferSwitch();
        Server.Faults.RefuseNext("ClaimPhone", GameExceptions.IdentityToolNotAllowed);
        Accept();
        Finish();
        Sync();
        Server.GoAway();
        Open("second", isNew: false);
        Level.Value = 31;
        Coins.Value = 8888;
        Step();
        Server.Change(static state => state.RevokeSessions());
        Server.WriteSave(sandy, hasOtherDevicePlayed ? "level" : "mon_sessions", 40);
        Server.ComeBack();
        Until(() => Backend.PlayerId == own && IsInSync);
        Assert.Equal((2, 1000), (Level.Value, Coins.Value));

        SignIn("sandy");
        Accept();
        Finish();
        Sync();
        Assert.Equal(sandy, Backend.PlayerId);
        Assert.Equal(hasOtherDevicePlayed ? (40, SandyCoins) : (31, 8888), (Level.Value, Coins.Value));
        Assert.Equal((Coins.Value, 1000), (CoinsOf(sandy), CoinsOf(own)));
    }

    [Fact]
    public void What_a_guest_buys_while_the_session_ends_is_paid_to_one_account()
    {
        var (sandy, own) = OfferSwitch();
        Server.Faults.RefuseNext("ClaimPhone", GameExceptions.IdentityToolNotAllowed);
        Accept();
        Finish();
        Sync();
        Server.Change(static state => state.RevokeSessions());
        Server.Faults.LeaveAfter("/auth/device");
        Server.CutConnections();
        Until(() => Backend.PlayerId == own);
        IAPService.Instance.Buy("coins1", null);
        Until(static () => !IAPService.Instance.IsPurchaseInFlight);
        Server.ComeBack();
        // The other game waits until the player has read what is open.
        Until(() =>
        {
            Hub.CloseAllPopups();
            return IsInSync;
        });
        Assert.Equal((1000, 0), (Coins.Value, PurchasesOf(own)));

        SignIn("sandy");
        Accept();
        Finish();
        Until(() => PurchasesOf(sandy) == 1 && IsInSync);
        Assert.Equal(SandyCoins + 1000, Coins.Value);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_reset_of_the_identity_forgets_the_login_only_if_the_server_agrees(bool isRefused)
    {
        Open("first");
        string before = Backend.PlayerId;
        if (isRefused) Server.Faults.RefuseNext("DevResetIdentity", GameExceptions.IdentityToolNotAllowed);
        Login.ResetIdentityAsync(deleteAccount: false).Forget();
        Finish();
        StartInSync();

        Assert.Equal(isRefused, Backend.PlayerId == before);
    }

    /// <summary>The server has switched to Sandy's account, and is gone before the game hears of it.</summary>
    (string Sandy, string Own) LoseSwitchAnswer()
    {
        var accounts = OfferSwitch();
        Server.Faults.DropNextAnswer("AcceptOffer");
        Server.Faults.LeaveAfter("AcceptOffer");
        Accept();
        Finish();
        return accounts;
    }

    /// <summary>The server is back, but takes no save before <paramref name="isDone"/>.</summary>
    void ComeBackWithUnsavedCoins(Func<bool> isDone)
    {
        Hub.CloseAllPopups();
        Coins.Value = 5555;
        Server.ComeBack();
        Until(() =>
        {
            Server.Faults.CrashNext("UpdatePlayerSave");
            return isDone();
        });
    }

    void AssertSwitched(string sandy, string own, int ownCoins)
    {
        Sync();
        Assert.Equal((sandy, SandyCoins, SandyCoins, ownCoins), (Backend.PlayerId, Coins.Value, CoinsOf(sandy), CoinsOf(own)));
        Assert.False(IsAGateHeld || Backend.Auth!.IsSwitchAnswerPending);
    }

    int PurchasesOf(string playerId) => Server.Read(state => state.Accounts[playerId].Purchases.Count);

    /// <summary>The latest analytics event of that name.</summary>
    string Sent(string name)
    {
        m_events.AddRange(SentEvents.Take());
        return m_events.Last(sent => sent.StartsWith(name + " ", StringComparison.Ordinal));
    }
}
