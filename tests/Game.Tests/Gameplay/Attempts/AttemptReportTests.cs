using System.Text.Json;
using Core.Economy;
using Core.Events;
using Core.Gameplay;
using Engine.Loop;

namespace Game.Tests.Gameplay.Attempts;

public sealed class AttemptReportTests : AttemptTest
{
    const string CanOnTable = """{"Id": "Table_Rect", "Position": {"y": 3}}, {"Id": "Can_2", "Position": {"y": 4}}""";

    [Fact]
    public void An_attempt_tells_where_its_level_came_from()
    {
        SentEvents.Take();
        Play("""{"Id": "Can_2"}""", moves: 7, header: "\"ContentHash\": \"c0ffee\", \"Difficulty\": 1,");
        var start = Assert.Single(TakeReports("level_start"));
        Assert.Equal("""
            "difficulty":1,"moves_given":7,"level_collection":"test_attempt","level_index":1,"level_source":"builtin","level_pack":"","level_pack_timestamp":null,"level_pack_name":null,"level_content_hash":"c0ffee","win_streak":-1,"win_streak_raw":0,"loop_index":0,"loop_swap_seed":0,"current_stage":1,"stage_count":1,"attempt_number":1,"obstacle_count":1,"unlimited_booster_items_json":"[]"
            """, start[start.IndexOf("\"difficulty", StringComparison.Ordinal)..^1]);
    }

    [Fact]
    public void Going_on_is_reported_with_the_offer_and_the_click_that_led_there()
    {
        Play(CanOnTable, moves: 1);
        Controller.NotifyMoveUsed(freeShot: false);
        RunSeconds(2.5);
        TakeProblems();
        SentEvents.Take();

        Controller.NotifyPlayOnClick(PlayOnDecision.ContinueCoins); // before anything was offered
        Controller.NotifyPlayOnImpression(new PlayOnOffer { CoinPrice = 100, MovesOffered = 5 });
        Controller.NotifyPlayOnImpression(new PlayOnOffer { CoinPrice = 100, MovesOffered = 5 });
        MoveClock(TimeSpan.FromSeconds(1));
        Controller.NotifyPlayOnClick(PlayOnDecision.ContinueRewarded, hadEnoughCoins: true);
        LevelController.GrantBonusMoves(3, "rewarded", PaymentMethod.Ad);
        Service.EventManager.SendEvent(new MovesPurchasedEvent(3, MovesGrantSource.Rewarded) { RewardedUsesLeftAfter = 1 });

        string[] reports = TakeReports("level_play_on");
        Assert.Equal(4, reports.Length);
        Assert.Equal(("2", "1"), (Read(reports[1], "surface_seq"), Read(reports[1], "end_seq")));
        Assert.Equal(("continue_rewarded", "", "1000"),
            (Read(reports[2], "decision"), Read(reports[2], "had_enough_coins"), Read(reports[2], "decision_latency_ms")));
        Assert.Equal(("ad", "3", "1"),
            (Read(reports[3], "payment"), Read(reports[3], "moves_granted"), Read(reports[3], "rewarded_uses_left_after")));
    }

    [Fact]
    public void Time_in_the_background_counts_nowhere()
    {
        Play(CanOnTable);
        for (int i = 0; i < 20; i++) Pass(TimeSpan.FromSeconds(0.1));
        App.SetFocus(false);
        for (int i = 0; i < 3; i++) Pass(TimeSpan.FromHours(1));
        App.SetFocus(true);
        Controller.DebugForceSuccess();
        string end = Assert.Single(TakeReports("level_end"));
        Assert.Equal("2000", Read(end, "play_time_ms"));
    }

    [Fact]
    public void A_level_that_the_program_leaves_open_is_reported_as_quit()
    {
        Play(CanOnTable);
        App.Shutdown();
        Assert.Equal("quit", Read(Assert.Single(TakeReports("level_end")), "end_reason"));
    }

    static string[] TakeReports(string name) =>
        [.. SentEvents.Take().Where(report => report.StartsWith(name, StringComparison.Ordinal))];

    static string Read(string report, string parameter) =>
        JsonDocument.Parse(report[report.IndexOf('{')..]).RootElement.GetProperty(parameter).ToString();
}
