using Core.LiveOps;
using Core.LiveOps.DailyTask;
using Core.LiveOps.DartNight;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.Backend.Version;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Backend;

public sealed class CloudSaveTests : OnlineTest
{
    const string Own = "a_setting_of_this_device", Theirs = "a_setting_of_the_other";
    const string PlayerIdKey = "firebase_user_id";

    [Fact]
    public void An_upload_whose_answer_is_lost_is_recognised_and_costs_no_progress()
    {
        StartInSync();
        Server.Faults.DropNextAnswer("UpdatePlayerSave");
        Coins.Value = 11;
        Until(() => CoinsOnServer == 11);
        Level.Value = 5;
        Step();
        StartInSync();
        Assert.Equal((11, 5, 5), (Coins.Value, Level.Value, Account.SavedNumber("level")));
        Assert.False(Logged("Reset to remote save"));
    }

    [Fact]
    public void An_answer_that_takes_too_long_is_asked_for_again()
    {
        StartInSync();
        Server.Faults.Delay = TimeSpan.FromSeconds(40);
        Coins.Value = 11;
        Until(() => Save.LastFlushSummary.EndsWith("timed out after 15 seconds."));
        Server.Faults.Clear();
        Sync();
        Assert.Equal((11, 11), (Coins.Value, CoinsOnServer));
    }

    [Fact]
    public void An_answer_that_comes_while_another_account_is_played_holds_up_nothing()
    {
        StartInSync();
        string own = Backend.PlayerId;
        Server.Faults.Delay = TimeSpan.FromSeconds(5);
        Coins.Value = 11;
        Until(() => Save.IsFlushInFlight);
        Config.Set(PlayerIdKey, "another");
        Until(() => !Save.IsFlushInFlight);
        Config.Set(PlayerIdKey, own);
        Server.Faults.Clear();
        Level.Value = 5;
        Sync();
        Assert.Equal((11, 5), (CoinsOnServer, Account.SavedNumber("level")));
    }

    [Fact]
    public void A_second_device_takes_the_accounts_save_whole()
    {
        Start();
        (Coins.Value, Level.Value) = (4321, 23);
        Config.Set(Theirs, "theirs", ConfigFlags.Synced);
        Sync();
        Server.Change(state => state.JoinNextInstallTo = state.Accounts.Keys.Single());

        Start("second");
        Config.Set(Own, "own", ConfigFlags.Synced);
        Sync();
        Assert.Equal((4321, 23, false), (Coins.Value, Level.Value, Config.Exists(Own)));
        Assert.Equal(("23", "theirs"), (GlobalSave.ReadString("Int_CurrentLevel"), GlobalSave.ReadString(Theirs)));
        Assert.Contains("""cloud_save_restored {"from_level":1,"to_level":23,"reason":"connect_cursor"}""", SentEvents.Take());
    }

    [Fact]
    public void A_reset_waits_for_the_menu_and_reaches_components_that_are_switched_off()
    {
        StartInSync();
        var reader = new SceneObject("Reader").Add<Reader>();
        reader.Owner.SetActive(false);
        bool isBusy = true;
        PlayerSaveService.ConfigureResetUi(() => isBusy, null, null);
        Server.WriteSave(Backend.PlayerId, "level", 12L);
        Coins.Value = 11;
        Until(() => Save.IsResetPending);
        Step();
        Assert.Null(reader.Level);

        isBusy = false;
        Sync();
        Assert.Equal(("12", 12), (reader.Level, Level.Value));
        Assert.NotEqual(11, Coins.Value);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_reset_that_never_ran_is_made_up_for_at_the_next_connect(bool isKilled)
    {
        var (_, endLoading) = BeginReset();
        PlayerSaveService.ConfigureResetUi(null, null, null);
        if (isKilled)
        {
            Start();
        }
        else
        {
            endLoading();
            Until(() => !Save.IsResetPending);
            Server.CutConnections();
        }

        Sync();
        Assert.Equal("12", GlobalSave.ReadString("Int_CurrentLevel"));
    }

    [Fact]
    public void A_reset_goes_on_when_the_machine_has_slept_behind_the_loading_screen()
    {
        var (reset, endLoading) = BeginReset();
        Step(TimeSpan.FromHours(8).TotalSeconds);
        reset();
        endLoading();
        Sync();
        Assert.Equal("12", GlobalSave.ReadString("Int_CurrentLevel"));
    }

    [Fact]
    public void Events_that_are_due_during_a_reset_reach_the_server()
    {
        Start();
        Level.Value = 60;
        Sync();
        PlayerSaveService.ConfigureResetUi(null, static () => MainSequenceService.Instance.ExitInitialPhase(), null);
        Server.WriteSave(Backend.PlayerId, "level", "61");
        Coins.Value = 11;
        Until(static () => Level.Value == 61 && DartNightService.Instance.HasEvent);
        Sync();
        Assert.Superset(
            new HashSet<string> { DartNightService.StateKey, DailyTaskService.StateKey, DailyTaskService.RotationCursorKey },
            Account.Save!.Data.Keys.ToHashSet());
    }

    [Fact]
    public void A_reset_that_a_quit_has_put_off_comes_before_anything_is_won_offline()
    {
        StartInSync();
        PlayerSaveService.ConfigureResetUi(static () => true, null, null);
        Server.WriteSave(Backend.PlayerId, "level", "31");
        Coins.Value = 11;
        Until(() => Save.IsResetPending);

        Server.GoAway();
        Start();
        Until(() => !Save.IsSwitchResetPending);
        Assert.Equal(31, Level.Value);
        Level.Value = 33;
        Server.ComeBack();
        Sync();
        Assert.Equal((33, 33), (Level.Value, Account.SavedNumber("level")));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_server_that_has_forgotten_the_save_gets_all_of_it_again(bool hasBackup, bool isUploading)
    {
        StartInSync();
        var (account, backup) = (Account, hasBackup ? Account.Save : null);
        Config.Set(Own, "1", ConfigFlags.Synced);
        Level.Value = 33;
        Sync();
        Coins.Value = 11;
        if (isUploading)
        {
            Server.Faults.LeaveAfter("UpdatePlayerSave");
            Server.Faults.DropNextAnswer("UpdatePlayerSave");
            Until(() => Server.Faults.IsAway);
        }

        Kill();
        (account.Save, account.LastUpdateId) = (backup, null);
        Server.ComeBack();
        StartInSync();
        Assert.Equal((33, 1), (account.SavedNumber("level"), account.SavedNumber(Own)));

        Server.Change(state => state.JoinNextInstallTo = account.Player.Id);
        StartInSync("second");
        Assert.Equal(33, Level.Value);
        StartInSync("first");
        Assert.Equal((33, Coins.Value), (Level.Value, account.SavedNumber("Int_Coin")));
    }

    [Theory]
    [InlineData("")]
    [InlineData("killed before the hub")]
    [InlineData("answer lost")]
    public void A_new_account_of_a_device_that_has_lost_its_keys_inherits_its_progress(string mishap)
    {
        Start();
        Coins.Value = 11;
        Sync();
        string first = Backend.PlayerId;
        LoseSecrets();
        if (mishap == "answer lost") Server.Faults.DropNextAnswer("/auth/install");
        Start();
        if (mishap == "killed before the hub")
        {
            Until(() => Backend.Auth!.IsReady);
            Start();
        }

        Until(() => Backend.PlayerId != first && IsInSync);
        Assert.Equal((11, 11), (Coins.Value, CoinsOnServer));
    }

    [Fact]
    public void Progress_never_follows_a_device_into_somebody_elses_account()
    {
        StartInSync("other");
        Coins.Value = 22;
        Sync();
        string other = Backend.PlayerId;
        StartInSync("first");
        Coins.Value = 11;
        Step();
        LoseSecrets();
        Server.Change(state => state.JoinNextInstallTo = other);
        Start();
        Until(() => Backend.PlayerId == other && IsInSync);
        Assert.Equal((22, 22), (Coins.Value, CoinsOnServer));
    }

    [Fact]
    public void A_switch_whose_answer_was_lost_is_resumed_adopted_and_acknowledged()
    {
        StartInSync("other");
        Coins.Value = 22;
        Sync();
        string other = Backend.PlayerId;
        Await(Backend.Session.AcceptOfferAsync(SignIn()));

        StartInSync("first");
        string? offer = SignIn();
        AccountSwitchDto? resumed = null;
        Backend.SwitchResumeRequested += lost => resumed = lost;
        Backend.Auth!.MarkSwitchAnswerPending();
        Server.Faults.DropNextAnswer("AcceptOffer");
        Assert.Null(Await(Backend.Session.AcceptOfferAsync(offer)));
        Until(() => resumed != null);

        Await(Backend.Auth.AdoptSwitchAsync(resumed!));
        Save.AdoptForSwitch(resumed!.TargetSave);
        StartInSync();
        Assert.Equal((other, 22), (Backend.PlayerId, Coins.Value));
        Assert.False(Backend.Auth.TryGetPendingSwitchAck(out _, out _));
        Until(() => Backend.Session.SignedInProviders is ["google"]);

        string? SignIn() => Await(Backend.Session.SocialSignInAsync(new() { Provider = "google", IdToken = "user" }))!.Value1!.OfferId;
    }

    [Fact]
    public void A_level_that_another_device_has_completed_is_not_reported_again()
    {
        StartInSync();
        Server.WriteSave(Backend.PlayerId, "level", "31");
        Coins.Value = 11;
        Until(() => Level.Value == 31 && IsInSync);

        Assert.False(Logged("refused while"));
        Assert.DoesNotContain(SentEvents.Take(), sent => sent.StartsWith("level30_completed"));
    }

    [Theory]
    [InlineData("setting", ForcedUpdateReason.RemoteConfig, true)]
    [InlineData("login", ForcedUpdateReason.Server, true)]
    [InlineData("upload", ForcedUpdateReason.Server, false)]
    [InlineData("save", ForcedUpdateReason.NewerSave, true)]
    public void A_build_that_must_be_updated_writes_nothing_more(string sign, ForcedUpdateReason reason, bool isKnownOffline)
    {
        StartInSync();
        int build = ForcedUpdateService.Instance.CurrentBuild;
        Server.SetRemote(ForcedUpdateService.MinVersionAndroidKey, $"{(sign == "setting" ? build + 1 : build)}");
        if (sign == "upload") Server.Faults.RefuseNext("UpdatePlayerSave", GameExceptions.ClientUpdateRequired);
        if (sign == "save") Server.Change(_ =>
        {
            Server.WriteSave(Backend.PlayerId, "level", "99");
            Account.Save!.UpdateRequired = true;
        });
        if (sign == "login")
        {
            Server.Change(state => state.MinBuild = build + 1);
            Await(Backend.Auth!.RefreshAsync());
        }

        Level.Value++;
        Until(() => ForcedUpdateService.Instance.IsUpdateRequired);
        Coins.Value = 11;
        Assert.True(Save.FlushAsync(force: true).IsCompleted);
        Assert.Equal((reason, false), (ForcedUpdateService.Instance.Reason, Save.Load<int>("Int_Coin") == 11));

        Server.GoAway();
        App.Shutdown();
        Start();
        Assert.Equal(isKnownOffline, ForcedUpdateService.Instance.IsUpdateRequired);
    }

    /// <summary>Another device has reached level 12, and the loading screen for its save has just appeared.</summary>
    (Action Reset, Action EndLoading) BeginReset()
    {
        StartInSync();
        (Action Reset, Action EndLoading)? calls = null;
        PlayerSaveService.ConfigureResetUi(null, null, (reset, endLoading) => calls = (reset, endLoading));
        Server.WriteSave(Backend.PlayerId, "level", "12");
        Coins.Value = 11;
        Until(() => calls != null);
        return calls!.Value;
    }

    sealed class Reader : Component, IPlayerSaveReloadable
    {
        public string? Level { get; private set; }

        public void OnPlayerSaveReset() => Level = GlobalSave.ReadString("Int_CurrentLevel");
    }
}
