using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Auth;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Communication.HubDtos.Client;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Errors;

namespace Game.Tests.Backend;

public sealed class ConnectionTests : OnlineTest
{
    [Theory]
    [InlineData("1", "1")]
    [InlineData("0", "0")]
    public void The_first_start_makes_an_account_and_the_next_finds_it_again(string messagePack, string webSocketsOnly)
    {
        (string, string)[] line = [("backend_msgpack", messagePack), ("backend_ws_only", webSocketsOnly)];
        Start(null, line);
        Level.Value = 7;
        Sync();
        string id = Backend.PlayerId;
        Assert.Contains(SentEvents.Take(), sent => sent.StartsWith("account_created") && sent.Contains(id));

        StartInSync(null, line);
        Until(() => Backend.Progress.IsProgressSynced);
        Assert.Equal((id, "refreshed", 7), (Backend.PlayerId, Backend.Auth!.StartupOutcome, Account.SavedNumber("level")));
        Assert.Equal(7, ProgressSync.ParseLevel(Account.Progress));
        // The timestamp kept its full precision.
        Assert.False(Logged("Reset to remote save"));
    }

    /// <summary>With the key, a restarted program would sign in as if the account had always been there.</summary>
    [Fact]
    public void A_new_account_is_noted_on_the_disk_before_the_devices_key()
    {
        string? noted = null;
        StoringSecret = key => noted ??= key.StartsWith("qeb.device_key") ? File.ReadAllText(PathOf("first/preferences.json")) : null;
        StartInSync();
        Assert.Contains(Backend.PlayerId, noted);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Every_call_and_every_push_gets_through(bool useMessagePack)
    {
        StartInSync();
        var hub = new GameHubConnection(new HubSettings(Server.HubUrl, "game", Backend.PlayerId)
        {
            UseMessagePack = useMessagePack,
            AccessTokenProvider = () => Backend.Auth!.GetAccessTokenAsync(),
        });
        int pushes = 0;
        void Count(object? _) => Interlocked.Increment(ref pushes);
        hub.TestMessageReceived += Count;
        hub.EventLobbyUpdated += Count;
        hub.AttributionResolved += Count;
        hub.ShopUpdated += Count;
        hub.RemoteConfigChanged += Count;
        hub.ReferralAttributionUpdated += Count;
        hub.NewsReceived += Count;
        Await(hub.ConnectAsync(default));
        Await(hub.Ping(new PingDto()));

        foreach (var push in typeof(IGameHubClient).GetMethods())
            push.Invoke(Server.Push, [Activator.CreateInstance(push.GetParameters()[0].ParameterType)]);
        Until(() => pushes == 7);

        var failed = typeof(IGameHubServer).GetMethods().Where(method =>
        {
            var call = (Task)method.Invoke(hub, [Activator.CreateInstance(method.GetParameters()[0].ParameterType)])!;
            Until(() => call.IsCompleted);
            return call.Exception != null;
        });
        Assert.Equal(["TriggerException"], failed.Select(method => method.Name).ToList());
        Await(hub.DisposeAsync().AsTask());
    }

    [Fact]
    public void A_lost_answer_to_the_install_makes_no_second_account()
    {
        Server.Faults.DropNextAnswer("/auth/install");
        StartInSync();
        Assert.Equal(("install_replayed", 1), (Backend.Auth!.StartupOutcome, Server.Read(state => state.Accounts.Count)));
    }

    [Theory]
    [InlineData("away", null)]
    [InlineData("close", null)]
    [InlineData("expire", "/auth/refresh")]
    [InlineData("revoke", "/auth/device")]
    [InlineData("expire and close", "/auth/refresh")]
    [InlineData("revoke and close", "/auth/device")]
    [InlineData("refuse the player", null)]
    [InlineData("crash on the player", null)]
    public void The_game_comes_back_to_its_account_by_itself(string mishap, string? expectedRequest)
    {
        StartInSync();
        string id = Backend.PlayerId;
        int connects = 0;
        Backend.Connected += () => connects++;
        if (mishap.Contains("expire")) Server.Change(state => state.ExpireTokens());
        if (mishap.Contains("revoke")) Server.Change(state => state.RevokeSessions());
        if (mishap.Contains("refuse")) Server.Faults.RefuseNext("GetPlayer", GameExceptions.RateLimitExceeded);
        if (mishap.Contains("crash")) Server.Faults.CrashNext("GetPlayer");
        if (mishap == "away") Server.GoAway();
        else if (mishap.Contains("close")) Server.CloseConnections();
        else Server.CutConnections();

        Coins.Value = 77;
        for (int i = 0; i < 20; i++) Step(1);
        Server.ComeBack();
        Until(() => connects > 0 && IsInSync);
        Assert.Equal((id, 77), (Backend.PlayerId, CoinsOnServer));
        if (expectedRequest != null) Assert.Contains(expectedRequest, Server.Calls);
    }

    [Theory]
    [InlineData("GetPlayer")]
    [InlineData("GetRemoteConfig")]
    [InlineData("GetShop")]
    public void A_first_call_that_is_never_answered_keeps_nobody_offline(string call)
    {
        int connects = 0;
        Server.Faults.WithholdNextAnswer(call);
        Start();
        Backend.Connected += () => connects++;
        Until(() => connects > 0 && IsInSync);
    }

    [Fact]
    public void A_close_during_the_first_calls_is_followed_by_another_dial()
    {
        Server.Faults.Delay = TimeSpan.FromSeconds(5);
        Start();
        Until(() => CallsOf("GetRemoteConfig") > 0);
        Server.CloseConnections();
        Server.Faults.Clear();
        Until(() => CallsOf("GetPlayer") > 1 && IsInSync);
    }

    [Fact]
    public void The_game_follows_the_server_to_its_relay_and_leaves_a_relay_that_fails()
    {
        Server.Change(state => state.AsksForRelay = true);
        RelayUrl = Server.Address + "/nothing/game";
        StartInSync();
        Assert.Equal(Server.HubUrl, Backend.ResolvedHubUrl);
        Assert.Equal(2, SentEvents.Take().Count(sent => sent.StartsWith("backend_route")));
    }

    [Fact]
    public void A_server_without_its_own_login_leaves_it_to_Firebase()
    {
        Server.Change(state => state.IsLoginDisabled = true);
        Start();
        Until(() => Logged("Waiting for Firebase authentication"));
        Assert.Equal((BackendAuthMode.Legacy, false), (Backend.Auth!.Mode, Backend.IsConnected));
    }

    [Fact]
    public void Those_who_ask_for_a_token_together_share_one_renewal()
    {
        StartInSync();
        int before = CallsOf("/auth/refresh");
        var auth = Backend.Auth!;
        auth.InvalidateAccessToken();
        Await(Task.WhenAll(auth.GetAccessTokenAsync(), auth.GetAccessTokenAsync()));
        Assert.Equal(before + 1, CallsOf("/auth/refresh"));
    }

    [Fact]
    public void Remote_settings_win_until_they_are_withdrawn_and_are_there_offline()
    {
        Server.Change(state => state.Assignments.Add(new("prices", "low")));
        Server.SetRemote("some_price", "12");
        StartInSync();
        Until(() => Backend.RemoteConfig.HasFetched);
        Config.Set("some_price", 99);
        Assert.Equal(12, Config.Get("some_price", 0));

        Server.GoAway();
        App.Shutdown();
        Start();
        Assert.Equal(
            (true, 12, "low"),
            (Backend.RemoteConfig.IsReady, Config.Get("some_price", 0), Backend.RemoteConfig.Assignments[0].VariantName));

        Server.ComeBack();
        Sync();
        Server.SetRemote("some_price", null);
        Until(() => Config.Get("some_price", 0) == 99);
    }

    [Fact]
    public void No_remote_setting_takes_the_place_of_progress()
    {
        StartInSync();
        var coins = Variable.Get<IntVariable>("Int_Coin");
        coins.Value = 3500;
        Server.SetRemote("Int_Coin", "1000");
        Server.SetRemote("some_price", "12");
        Until(() => Config.Get("some_price", 0) == 12);
        coins.Value -= 100;
        Assert.Equal(3400, coins.Value);
    }

    [Fact]
    public void An_experiment_is_reported_once_and_so_is_its_end()
    {
        StartInSync();
        Until(() => AnalyticsManager.IsFullyReady);
        var sent = new List<string>();
        TalvenAnalytics.AddOnBeforeSendEventListener(this, evt => sent.Add(evt.event_name));
        foreach (string? variant in new[] { "low", "low", "high", null, null })
            Backend.RemoteConfig.ApplyPushed(new() { Values = [], Assignments = variant == null ? [] : [new("prices", variant)] });
        Assert.Equal(["ab_test_info", "ab_test_info", "ab_test_exit"], sent);
    }

    [Fact]
    public void Pushes_arrive_on_the_main_thread()
    {
        StartInSync();
        var heard = new List<bool>();
        Backend.NewsReceived += _ => heard.Add(MainThread.IsCurrent);
        Backend.Attribution.AttributionReceived += _ => heard.Add(MainThread.IsCurrent);
        Backend.ReferralAttributionUpdated += _ => heard.Add(MainThread.IsCurrent);
        Server.Push.OnNewsReceived(new OnNewsReceivedDto());
        Server.Push.OnAttributionResolved(new OnAttributionResolvedDto(new PlayerAttribution()));
        Server.Push.OnReferralAttributionUpdated(new OnReferralAttributionUpdatedDto(new()));
        Until(() => heard.Count == 3);
        Assert.DoesNotContain(false, heard);
    }

    [Fact]
    public void Boards_are_fetched_once_a_snapshot_and_kept_for_a_start_without_the_server()
    {
        Server.SetRemote("backend_leaderboard_ready_delay_seconds", "86400");
        StartInSync();
        Until(() => Backend.RemoteConfig.HasFetched);
        var boards = Await(Task.WhenAll(
            Backend.Leaderboards.GetGlobalPlayerBoardAsync(), Backend.Leaderboards.GetCountryPlayerBoardAsync()));
        Await(Backend.Leaderboards.GetGlobalPlayerBoardAsync(forceRefresh: true));
        Assert.Equal((1000, "TR", 1), (boards[0]!.Entries!.Count, boards[1]!.CountryCode, CallsOf("GetLeaderboards")));

        Server.GoAway();
        App.Shutdown();
        Start();
        Assert.Equal(
            (1000, "TR", false),
            (Backend.Leaderboards.CachedGlobalPlayerBoard!.Entries!.Count, Backend.CountryCode,
                Backend.Leaderboards.AreCachedBoardsStale));
        Clock.Advance(TimeSpan.FromDays(2));
        Assert.True(Backend.Leaderboards.AreCachedBoardsStale);
    }

    [Theory]
    [InlineData("10:17:05", "10:31:00")]
    [InlineData("10:30:00", "11:01:00")]
    public void A_snapshot_is_ready_a_minute_after_the_next_half_hour(string synced, string ready) =>
        Assert.Equal(
            DateTime.Parse("2026-01-05T" + ready), LeaderboardCache.NextSnapshotReadyUtc(DateTime.Parse("2026-01-05T" + synced)));

    [Fact]
    public void Without_a_connection_every_call_answers_at_once()
    {
        Server.GoAway();
        Start();
        Task[] calls =
        [
            Backend.GetNewsFeedAsync(), Backend.GetIAPRecordsAsync(), Backend.Leaderboards.GetGlobalPlayerBoardAsync(),
            Backend.Session.ClaimPhoneAsync(), Backend.RefreshPlayerAsync(), Backend.Progress.SyncProgressAsync(),
            Backend.Profile.PushProfileAsync("a", 0, 0), Save.FlushAsync(true),
        ];
        Assert.All(calls, call => Assert.True(call.IsCompletedSuccessfully));
        Assert.IsType<InvalidOperationException>(Backend.SaveIAPRecords(new SaveIAPRecordsDto()).Exception!.InnerException);
    }
}
