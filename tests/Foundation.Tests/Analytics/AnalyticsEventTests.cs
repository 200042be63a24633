using System.Text.Json.Nodes;

namespace Foundation.Tests;

public sealed class AnalyticsEventTests : AnalyticsTest
{
    public AnalyticsEventTests() => CommonAnalyticsValues.TalvenId = "TA1";

    [Fact]
    public void An_event_writes_its_envelope_the_balances_and_its_parameters_in_order()
    {
        AnalyticsBalanceFields.Provider = () => new(7, 100, 5, 1, 2, 3, 4, 5, UserDartToken: 9);
        var evt = new TestEvent();
        evt.AddParameter(new("text", (string?)null));
        evt.AddParameter(EventParameter.NullableString("null", null));
        evt.AddParameter(new("flag", true));
        evt.AddParameter(new("number", 0.5));
        evt.AddParameter(new("broken", double.NaN));
        evt.AddNestedParameter(AnalyticsEvent.LiveOpsParametersObject, new("id", 3));
        evt.EnsureNestedObject(AnalyticsEvent.CustomParametersObject);
        evt.UpdateTimestamps();

        string json = Write(evt);

        var written = JsonNode.Parse(json)!.AsObject();
        Assert.Equal(
            [
                "event_name", "event_id", "session_id", "app_version", "user_id", "platform", "talven_id",
                "event_date", "event_time", "local_time", "user_level", "user_gold", "user_lives", "user_big_ball",
                "user_barrage", "user_infinite_moves", "user_fairy_dust", "user_piercing", "user_lives_unlimited_left",
                "user_no_ads", "user_dart_token", "user_lightning", "parameters",
            ],
            written.Select(pair => pair.Key));
        Assert.Equal($"TA1_{CommonAnalyticsValues.LocalSessionId}_00000", (string?)written["event_id"]);
        Assert.Equal(9, (int)written["user_dart_token"]!);
        Assert.EndsWith(
            "\"text\":\"_null_\",\"null\":null,\"flag\":1,\"number\":0.5,\"broken\":0,\"is_editor\":0,"
            + "\"liveops_parameters\":{\"id\":3},\"custom_parameters\":{}}}", json);
    }

    [Fact]
    public void Frozen_balances_stay_those_of_their_moment()
    {
        int gold = 100;
        AnalyticsBalanceFields.Provider = () => new(1, gold, 5, 3, 3, 3, 3, 3);
        var frozen = new TestEvent();
        frozen.FreezeBalances();
        gold = 40;

        Assert.Contains("\"user_gold\":100,", Write(frozen));
        Assert.Contains("\"user_gold\":40,", Write(new TestEvent()));
    }

    [Fact]
    public void Events_of_a_session_are_counted_and_know_the_one_before()
    {
        var events = new[] { new TestEvent(), new TestEvent(), new TestEvent() };
        events[0].UpdateTimestamps();
        events[1].UpdateTimestamps();
        string firstSession = CommonAnalyticsValues.SessionId;
        CommonAnalyticsValues.ResetSession();
        events[2].UpdateTimestamps();

        Assert.Equal(("_null_", -999), (events[0].prev_event_id, events[0].prev_timestamp));
        Assert.Equal((events[0].event_id, events[0].timestamp), (events[1].prev_event_id, events[1].prev_timestamp));
        Assert.Equal(firstSession + "_00001", events[1].event_id);
        Assert.NotEqual(firstSession, events[2].session_id);
        Assert.EndsWith("_00000", events[2].event_id);
        Assert.Equal("_null_", events[2].prev_event_id);
    }

    [Fact]
    public void An_event_made_before_the_players_id_is_known_gets_it_when_sent()
    {
        CommonAnalyticsValues.ResetTalvenId();
        var evt = new TestEvent();
        CommonAnalyticsValues.TalvenId = "TA2";
        evt.UpdateTimestamps();

        Assert.Equal("TA2", evt.device_id);
        Assert.StartsWith("TA2_", evt.session_id);
    }

    [Fact]
    public void A_sent_event_refuses_to_be_written_again()
    {
        var evt = new TestEvent();
        var kept = new TestEvent { DisposeOnSend = false };
        evt.Dispose();
        kept.Dispose();

        Assert.Equal("{}", Write(evt));
        Assert.Equal(["AnalyticsEvent test is not valid."], TakeProblems().Select(text => text.ReplaceLineEndings("\n").Split('\n')[0]));
        Assert.Contains("\"event_name\":\"test\"", Write(kept));
    }

    sealed class TestEvent : AnalyticsEvent
    {
        public override string event_name => "test";
    }
}
