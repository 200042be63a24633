using System.Text.Json.Nodes;
using Engine.Device;

namespace Foundation.Tests;

public sealed class SessionTests : AnalyticsTest
{
    [Fact]
    public void Events_sent_before_analytics_runs_go_out_in_order_and_a_bad_listener_stops_none()
    {
        TalvenAnalytics.SendEvent(new NumberEvent(1));
        TalvenAnalytics.SendEvent(new NumberEvent(2));
        TalvenAnalytics.AddOnBeforeSendEventListener("bad", _ => throw new InvalidOperationException("no"));
        var events = StartAnalytics();
        TalvenAnalytics.SendEvent(new NumberEvent(3));

        Assert.Equal([1, 2, 3], events.Select(evt => ((NumberEvent)evt).Number));
        Assert.Equal(3, TakeProblems().Length);
        Assert.Equal(events[1].event_id, events[2].prev_event_id);
    }

    [Fact]
    public void A_session_pings_while_the_player_looks_and_ends_after_a_quarter_of_an_hour_away()
    {
        FrameSeconds = 1;
        var names = StartAnalytics();
        var manager = AnalyticsManager.Instance;
        manager.OnLateCreate();
        RunFrames(100);
        Assert.Equal(["session_start", .. Enumerable.Repeat("session_ping", 4)], names.Select(evt => evt.event_name));

        names.Clear();
        manager.OnFocus(false);
        RunFrames(14 * 60);
        Assert.Empty(names);
        manager.OnFocus(true);
        RunFrames(40);
        Assert.Equal(["session_ping"], names.Select(evt => evt.event_name).Distinct());

        names.Clear();
        string session = CommonAnalyticsValues.SessionId;
        manager.OnFocus(false);
        RunFrames(16 * 60);
        manager.OnFocus(true);
        RunFrames(5);
        Assert.Equal(["session_start", "talven_app_open", "session_ping"], names.Select(evt => evt.event_name));
        Assert.All(names, evt => Assert.NotEqual(session, evt.session_id));
    }

    [Fact]
    public void A_session_start_tells_whether_it_is_the_first_and_which_one_was_before()
    {
        using var collector = new Collector();
        var manager = StartManager(collector.Address);
        manager.OnLateCreate();
        string firstSession = CommonAnalyticsValues.SessionId;
        RunUntil(() => Starts().Length == 1);
        TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
        RunUntil(() => Starts().Length == 2);

        Assert.Equal((1, 0, "_null_"), Read(Starts()[0]));
        Assert.Equal((0, 1, firstSession), Read(Starts()[1]));
        Assert.True(Preferences.Has("talven_first_open"));

        JsonNode[] Starts() => collector.Read(c =>
            c.Bodies.SelectMany(body => body["session_start"]?.AsArray() ?? []).Select(evt => evt!["parameters"]!).ToArray());

        static (int, int, string) Read(JsonNode start) =>
            ((int)start["is_first_session"]!, (int)start["was_reset"]!, (string)start["prev_session_id"]!);
    }
}
