using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace Game.Tests.Backend;

public sealed class PlayerSaveEngineTests
{
    static readonly DateTime s_stamp = new(2026, 1, 1, 0, 0, 0, DateTimeKind.Utc);

    readonly PlayerSaveEngine m_engine =
        new(new PlayerSave(s_stamp, 1, new() { ["level"] = 7L, ["name"] = "old", ["big"] = 4_294_967_301L }));

    [Fact]
    public void The_newest_layer_answers()
    {
        m_engine.Delete("name");
        m_engine.Set("Int_CurrentLevel", "8");
        Assert.Equal(["level"], m_engine.BuildFlushRequest(force: true)!.Data.Keys);
        Assert.Equal((false, 8, 5), (m_engine.KeyExists("name"), Load<int>("Int_CurrentLevel"), Load<int>("big")));

        Assert.Equal(PlayerSaveMutationResult.Unchanged, m_engine.Set("Int_CurrentLevel", "8"));
        m_engine.Set("name", "new");
        var keys = new List<string> { "big" };
        m_engine.GetKeys(keys);
        Assert.Equal(["big", "name", "Int_CurrentLevel"], keys);
        Assert.Equal("new", Load<string>("name"));
    }

    [Theory]
    [InlineData("a.b")]
    [InlineData("$a")]
    [InlineData("")]
    public void A_key_that_the_server_would_refuse_stays_out_of_the_journal(string key) =>
        Assert.Equal((PlayerSaveMutationResult.InvalidKey, false), (m_engine.Set(key, "1"), m_engine.HasJournal));

    [Fact]
    public void An_unanswered_update_is_sent_again_as_it_was_and_later_changes_wait()
    {
        m_engine.Set("name", "first");
        Assert.Null(m_engine.BuildFlushRequest());
        m_engine.OnConnected(s_stamp);
        string id = m_engine.BuildFlushRequest()!.UpdateId;
        m_engine.Set("name", "second");
        Assert.Null(m_engine.BuildFlushRequest());

        Assert.Equal([1f, 2, 4, 8, 8], Enumerable.Range(0, 5).Select(_ => m_engine.OnFlushFailed()));
        var again = m_engine.BuildFlushRequest()!;
        Assert.Equal((id, s_stamp, "first"), (again.UpdateId, again.PrevTimestamp, again.Data["name"]));
        m_engine.OnFlushAnswer(UpdatePlayerSaveResponseDto.Success, s_stamp.AddTicks(1), null);
        var next = m_engine.BuildFlushRequest()!;
        Assert.Equal((s_stamp.AddTicks(1), "second", 1f), (next.PrevTimestamp, next.Data["name"], m_engine.BackoffSeconds));
    }

    [Theory]
    [InlineData(1, false, PlayerSaveFlushResult.Acknowledged, "mine")]
    [InlineData(2, false, PlayerSaveFlushResult.Acknowledged, "mine")]
    [InlineData(3, true, PlayerSaveFlushResult.Reset, "theirs")]
    [InlineData(4, true, PlayerSaveFlushResult.Reset, "theirs")]
    [InlineData(3, false, PlayerSaveFlushResult.Failed, "mine")]
    [InlineData(3, null, PlayerSaveFlushResult.Acknowledged, "mine")]
    [InlineData(1, null, PlayerSaveFlushResult.Acknowledged, "mine")]
    [InlineData(7, true, PlayerSaveFlushResult.Failed, "mine")]
    public void The_servers_answer_decides_whose_value_stays(int status, bool? hasSave, PlayerSaveFlushResult result, string name)
    {
        m_engine.Set("name", "mine");
        m_engine.BuildFlushRequest(force: true);
        // Null stands for a save without values.
        var save = hasSave == false ? null
            : new PlayerSave(s_stamp.AddDays(1), 1, hasSave == null ? [] : new() { ["name"] = "theirs" });
        Assert.Equal((result, name), (m_engine.OnFlushAnswer(status, s_stamp.AddDays(1), save), Load<string>("name")));
    }

    [Theory]
    [InlineData(0, false, PlayerSaveConnectResult.FlushJournal)]
    [InlineData(null, false, PlayerSaveConnectResult.FlushJournal)]
    [InlineData(1, false, PlayerSaveConnectResult.Fetch)]
    [InlineData(1, true, PlayerSaveConnectResult.FlushSent)]
    public void A_connect_compares_the_stamps_to_the_tick(int? ticksLater, bool hasSent, PlayerSaveConnectResult result)
    {
        m_engine.Set("name", "mine");
        if (hasSent) m_engine.BuildFlushRequest(force: true);
        Assert.Equal(result, m_engine.OnConnected(ticksLater is { } ticks ? s_stamp.AddTicks(ticks) : null));
        Assert.Equal(ticksLater != null, m_engine.HasSynced);
    }

    [Fact]
    public void A_newer_save_without_values_gets_all_again()
    {
        Assert.Equal(PlayerSaveRemoteResult.Ignore, m_engine.OnRemoteSaveReceived(new PlayerSave(s_stamp.AddDays(1), 1, [])));
        Assert.Equal(7, Load<int>("Int_CurrentLevel"));
        var update = m_engine.BuildFlushRequest(force: true)!;
        Assert.Equal((s_stamp.AddDays(1), 3), (update.PrevTimestamp, update.Data.Count));
    }

    [Theory]
    [InlineData("opened", 2, true)]
    [InlineData("name", "new", false)]
    [InlineData("level", "7", true)] // the server may send the text of a number
    public void A_newer_save_replaces_this_one_only_if_somebody_has_played(string key, object value, bool keeps)
    {
        m_engine.IsPlayed = static key => key != "opened";
        m_engine.Set("name", "sent");
        m_engine.BuildFlushRequest(force: true);
        m_engine.Set("big", 1);
        var newer = new PlayerSave(s_stamp.AddDays(1), 1, new(m_engine.Save.Data) { [key] = value });
        Assert.Equal(keeps ? PlayerSaveRemoteResult.Ignore : PlayerSaveRemoteResult.Reset, m_engine.OnRemoteSaveReceived(newer));
        Assert.Equal((keeps ? "sent" : "new", keeps), (Load<string>("name"), Load<long>("big") == 1));
    }

    [Theory]
    [InlineData("level", "Coins", true)]
    [InlineData("level", "name", false)]
    [InlineData("Coins", "Coins", false)]
    public void Rewards_that_were_taken_elsewhere_cost_no_won_level(string here, string there, bool keeps)
    {
        m_engine.IsReward = static key => key == "Coins";
        m_engine.Set(here, 50);
        m_engine.OnRemoteSaveReceived(new PlayerSave(s_stamp.AddDays(1), 1, new(m_engine.Save.Data) { [there] = 60 }));
        Assert.Equal(keeps ? 50 : 60, Load<int>(keeps ? here : there));
        Assert.Equal(keeps, m_engine.HasJournal);
    }

    [Fact]
    public void A_journal_that_was_stored_as_sent_too_counts_once()
    {
        static PlayerSaveUpdate Update() => new() { UpdateId = "same", Data = { ["a"] = "1" } };
        Assert.False(new PlayerSaveEngine(null, Update(), Update()).HasJournal);
    }

    T? Load<T>(string key) => m_engine.TryLoad(key, out T? value) ? value : throw new KeyNotFoundException(key);
}
