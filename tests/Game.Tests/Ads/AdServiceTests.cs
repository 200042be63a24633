using System.Text.Json;
using DorvoBrumo.Ads;
using Engine.Loop;

namespace Game.Tests.Ads;

public sealed class AdServiceTests : GameTest
{
    readonly List<bool> m_answers = [];
    FakeAdSdk m_sdk = new();

    static AppLovinMaxService Ads => AppLovinMaxService.Instance;

    [Theory]
    [InlineData("displayed rewarded hidden hidden", true, "ad_hidden")]
    [InlineData("displayed hidden rewarded", false, "ad_hidden")]
    [InlineData("failed hidden", false, "ad_show_failed")]
    [InlineData("wait", false, "ad_show_failed")]
    [InlineData("displayed rewarded away wait hidden", true, "ad_hidden")]
    [InlineData("displayed wait hidden", true, "ad_hidden")] // the fallback grant
    [InlineData("throws wait", false, "ad_show_failed")]
    public void A_video_is_answered_and_reported_exactly_once(string steps, bool isEarned, string ending)
    {
        Start(("rewarded_fallback_grant", """{"networks": [" net "], "sec": "10"}"""));
        m_sdk.Throws = steps.StartsWith("throws");
        Ads.ShowRewarded(m_answers.Add, "test", "id-1");
        Play(steps);

        Assert.Equal([isEarned], m_answers);
        string report = Assert.Single(SentEvents.Take(), sent => sent.StartsWith("ad_hidden") || sent.StartsWith("ad_show_failed"));
        Assert.StartsWith(ending, report);
        Assert.Contains("\"ad_attempt_id\":\"id-1\"", report);
        TakeProblems();
        FillAll();
        Assert.True(Ads.RewardedReady);
    }

    [Fact]
    public void A_video_in_the_window_outlasts_a_look_at_another_window_and_a_second_request()
    {
        Start();
        Ads.ShowRewarded(m_answers.Add, "test");
        m_sdk.IsPlayingInWindow = true;
        Play("displayed away wait wait wait");
        Assert.False(Ads.ShowRewarded(m_answers.Add, "second"));
        Play("rewarded hidden");
        Assert.Equal([false, true], m_answers);
    }

    [Theory]
    [InlineData(12, AdKind.Interstitial)]
    [InlineData(8, AdKind.Rewarded)]
    public void An_interstitial_that_pays_more_stands_in_for_a_video(double interstitialEcpm, AdKind shown)
    {
        Start(("rewarded_inter_sub_enabled", "true"));
        m_sdk.Listener!.OnLoaded(AdKind.Interstitial, "70bb1e00000000a1", Ad(interstitialEcpm), isExpiredReload: true);
        Ads.ShowRewarded(m_answers.Add, "test");
        Assert.Equal(shown, m_sdk.Shows[^1].Kind);
        Play("displayed hidden paid");
        Assert.Equal([shown == AdKind.Interstitial], m_answers);
        Assert.Contains(SentEvents.Take(), sent => sent.StartsWith("""ad_impression {"ad_type":"REWARDED" """.TrimEnd()));
        Assert.Equal((1, 0), (Config.Get("ads_rewarded_count_lifetime", 0), Config.Get("ads_inter_count_lifetime", 0)));
    }

    [Fact]
    public void Interstitials_follow_every_third_win_from_29_on_with_pauses_that_outlast_a_restart()
    {
        Start();
        Ads.DebugScriptOverrideIndex = 1;
        Assert.Equal(
            [29, 32, 35], Enumerable.Range(1, 36).Where(level => Ads.DebugEvaluateInterstitial(level, default, won: true)));
        Assert.False(Ads.DebugEvaluateInterstitial(29, default, won: false));
        Ads.OnLevelCompleted(29, LevelDifficulty.Normal, () => m_answers.Add(true), null);
        Assert.Empty(m_answers);
        Play("paid displayed hidden");
        Assert.Single(m_answers);

        Start();
        Ads.DebugScriptOverrideIndex = 1;
        Assert.Contains("70bb1e00000000a2@12", m_sdk.TakeLoads());
        Assert.False(Ads.CanShowLevelCompletedInterstitial(32, default, null));
        Assert.Equal("BLOCK too_soon @L32 level_completed", Ads.LastInterstitialDecision);
        Pass(TimeSpan.FromMinutes(4));
        Assert.True(Ads.CanShowLevelCompletedInterstitial(32, default, null));
        Ads.SetAdsRemoved();
        Assert.False(Ads.CanShowLevelCompletedInterstitial(32, default, null));
    }

    [Theory]
    [InlineData("return { show: false, reason: context.ua.status + context.iap.count };", "BLOCK unknown0")]
    [InlineData("return { show: 1 };", "BLOCK never")]
    [InlineData("for (;;) {}", "BLOCK never")]
    [InlineData("} broken {", "BLOCK never")]
    public void The_servers_script_decides_until_it_fails(string body, string decision)
    {
        Start();
        string script = $"var SCRIPT_CONTRACT = 1; function shouldShowInterstitial(context) {{ {body} }}";
        Config.Set(AppLovinMaxService.DecisionScriptConfigKey, JsonSerializer.Serialize(new { body = script }));
        for (int i = 0; i < 2; i++) Ads.DebugEvaluateInterstitial(29, default, won: true);
        Assert.StartsWith(decision, Ads.LastInterstitialDecision);
        Assert.Equal(decision == "BLOCK never" ? 1 : 0, TakeProblems().Length);
    }

    [Theory]
    [InlineData(0, true, true)]
    [InlineData(1, false, false)]
    [InlineData(2, true, false)]
    [InlineData(3, false, true)]
    public void Each_of_the_testers_decision_scripts_replaces_the_built_in_one(int index, bool afterWin, bool afterLoss)
    {
        Start();
        Ads.DebugScriptOverrideIndex = index;
        Assert.Equal(afterWin, Ads.DebugEvaluateInterstitial(30, default, won: true));
        Assert.Equal(afterLoss, Ads.DebugEvaluateInterstitial(30, default, won: false));
    }

    [Theory]
    [InlineData(MaxCpmVariant.B, "b1")]
    [InlineData(MaxCpmVariant.C, "b1 b2 b3")]
    [InlineData(MaxCpmVariant.D, "b1 b2@10 b3@20")]
    [InlineData(MaxCpmVariant.E, "b1 b2@8 b3@16")]
    [InlineData(MaxCpmVariant.F, "b1 b2@20")]
    public void Each_floor_variant_loads_videos_its_own_way_from_the_next_start(MaxCpmVariant variant, string loads)
    {
        Start();
        Ads.ShowRewarded(m_answers.Add, "test");
        Play("paid displayed rewarded hidden");
        Ads.DebugCpmVariant = variant;
        Start();
        var units = m_sdk.TakeLoads().Replace("70bb1e00000000", "").Split(' ');
        Assert.Equal(loads, string.Join(' ', units.Where(unit => unit.StartsWith('b'))));
    }

    [Fact]
    public void A_show_that_the_program_did_not_survive_is_reported_once()
    {
        Start();
        Ads.ShowRewarded(null, "test", "id-1");
        KillAndStart();
        Assert.Single(
            SentEvents.Take(), sent => sent.StartsWith("""ad_interrupted {"ad_attempt_id":"id-1","ad_type":"rewarded","""));
        KillAndStart();
        Assert.DoesNotContain(SentEvents.Take(), sent => sent.StartsWith("ad_interrupted"));
    }

    [Fact]
    public void The_banner_returns_when_the_time_without_ads_is_over()
    {
        Start(("banners_enabled", "true"));
        Assert.Equal(("app_open", true), (m_sdk.Tracked[0], m_sdk.IsBannerVisible));
        Ads.SetAdsRemovedForSeconds(60);
        Ads.SetAdsRemovedForSeconds(60);
        Pass(TimeSpan.FromSeconds(90));
        Assert.False(m_sdk.IsBannerVisible);
        Pass(TimeSpan.FromSeconds(31));
        Assert.True(m_sdk.IsBannerVisible);
    }

    [Fact]
    public void The_floor_SDK_takes_over_when_the_settings_say_so()
    {
        Start(("metica_enabled", "true"), ("metica_api_key", "key"), ("firebase_user_id", "user"));
        Assert.Equal((true, false), (Ads.MeticaEnabled, m_sdk.IsInitialized));
        Assert.True(Ads.ShowRewarded(m_answers.Add, "test"));
        var ad = new FloorAd { AdUnit = "its-own", BidFloor = 3 };
        m_sdk.FloorListener!.OnDisplayed(AdKind.Rewarded, null, ad);
        m_sdk.FloorListener.OnRevenuePaid(AdKind.Interstitial, null, ad);
        m_sdk.FloorListener.OnRewardEarned();
        m_sdk.FloorListener.OnHidden(AdKind.Rewarded, null, ad);
        Assert.Equal([true], m_answers);
        string impression = Assert.Single(SentEvents.Take(), sent => sent.StartsWith("ad_impression"));
        Assert.Matches("REWARDED.*70bb1e00000000b1.*\"metica_group\":\"trial\",\"metica_ad_unit\":\"its-own\"", impression);
    }

    [Fact]
    public void A_floor_SDK_that_throws_leaves_the_direct_route()
    {
        m_sdk.Throws = true;
        Start(("metica_enabled", "true"), ("metica_api_key", "key"), ("firebase_user_id", "user"));
        Assert.Equal((false, true), (Ads.MeticaEnabled, Ads.RewardedReady));
        Assert.Contains("Metica init threw", Assert.Single(TakeProblems()));
    }

    static AdInfo Ad(double ecpm = 8) => new() { Network = "Net", Revenue = ecpm / 1000, RevenuePrecision = "exact" };

    /// <summary>Starts the game again, with SDKs that fill every load.</summary>
    void Start(params (string Key, string Value)[] settings)
    {
        foreach (var (key, value) in settings) Config.Set(key, value);
        GlobalSave.SaveToDisk();
        var clock = Time.Provider;
        StartAgain();
        m_sdk = new FakeAdSdk { Throws = m_sdk.Throws };
        (AdSdks.Mediation, AdSdks.Floor) = (m_sdk, m_sdk);
        StartGame(clock);

        // The scripts are warmed up on a worker; the game's time stands still meanwhile.
        RunFrames(1, 0);
        Patience.Until(static () => Ads.AdsInitialized, static () => RunFrames(1, 0));
        FillAll();
        SentEvents.Take();
    }

    void FillAll()
    {
        while (m_sdk.Loading.TryDequeue(out var load))
        {
            m_sdk.Ready.Add(load.Unit);
            m_sdk.Listener?.OnLoaded(load.Kind, load.Unit, Ad());
        }
    }

    void Play(string steps)
    {
        var (kind, unit) = m_sdk.Shows.LastOrDefault();
        var listener = m_sdk.Listener!;
        foreach (string step in steps.Split(' '))
        {
            switch (step)
            {
                case "displayed": listener.OnDisplayed(kind, unit, Ad()); break;
                case "rewarded": listener.OnRewardEarned(); break;
                case "paid": listener.OnRevenuePaid(kind, unit, Ad() with { Format = AdInfo.FormatOf(kind) }); break;
                case "hidden": listener.OnHidden(kind, unit, Ad()); break;
                case "failed": listener.OnDisplayFailed(kind, unit, Ad(), null); break;
                case "away":
                    App.SetFocus(false);
                    App.SetFocus(true);
                    break;
                case "wait":
                    MoveClock(TimeSpan.FromSeconds(12));
                    RunFrames(4);
                    break;
            }
        }
    }
}
