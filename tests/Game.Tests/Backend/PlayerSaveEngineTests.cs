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
            : new PlayerSave(s_stamp.AddDays(1), 1, hasSave == null ? [] : new() { ["level"] = 7, ["name"] = "theirs" });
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

    /// <param name="ticksLater">Null if the server has no save at all.</param>
    [Theory]
    [InlineData(null)]
    [InlineData(-1)]
    public void A_server_that_was_set_back_gets_the_rest_of_the_game_after_the_unanswered_update(int? ticksLater)
    {
        m_engine.Set("name", "mine");
        var update = m_engine.BuildFlushRequest(force: true);
        Assert.Equal(PlayerSaveConnectResult.FlushSent, m_engine.OnConnected(ticksLater is { } ticks ? s_stamp.AddTicks(ticks) : null));
        Assert.Same(update, m_engine.Sent);

        m_engine.OnFlushAnswer(UpdatePlayerSaveResponseDto.RemoteSaveIsOlder, s_stamp.AddTicks(1), null);
        Assert.False(m_engine.IsOnServer("big"));
        var rest = m_engine.BuildFlushRequest()!;
        Assert.Equal((s_stamp.AddTicks(1), "big level"), (rest.PrevTimestamp, string.Join(' ', rest.Data.Keys.Order())));
        m_engine.OnFlushAnswer(UpdatePlayerSaveResponseDto.Success, s_stamp.AddTicks(2), null);
        Assert.Equal((true, false), (m_engine.IsOnServer("big"), m_engine.HasJournal));
    }

    [Fact]
    public void A_server_without_a_save_gets_the_whole_game_also_after_a_reset()
    {
        m_engine.OnConnected(null);
        m_engine.DropChangesOfOldGame();
        Assert.Equal(3, m_engine.BuildFlushRequest()!.Data.Count);
    }

    [Fact]
    public void A_deletion_alone_is_sent()
    {
        m_engine.Delete("big");
        Assert.Equal("big", Assert.Single(m_engine.BuildFlushRequest(force: true)!.DeletedKeys));
    }

    [Fact]
    public void A_newer_save_without_values_gets_all_again()
    {
        Assert.Equal(PlayerSaveRemoteResult.Ignore, m_engine.OnRemoteSaveReceived(new PlayerSave(s_stamp.AddDays(1), 1, [])));
        Assert.Equal(7, Load<int>("Int_CurrentLevel"));
        var update = m_engine.BuildFlushRequest(force: true)!;
        Assert.Equal((s_stamp.AddDays(1), 3), (update.PrevTimestamp, update.Data.Count));
    }

    /// <param name="here">What has changed on this device since level 7 was agreed on; "; " parts what was sent from the rest.</param>
    [Theory]
    [InlineData("level=8", "level=9 spent=1", false)]
    [InlineData("level=9", "level=8 spent=1 coins=5", true)]
    [InlineData("level=9; spent=2", "level=9 spent=1", false)]
    [InlineData("level=9; spent=2", "level=9", true)] // the server had taken the unanswered update
    [InlineData("spent=1", "level=7", true)] // the server may send the text of a number
    [InlineData("spent=1", "spent=2", false)]
    [InlineData("", "spent=2", false)]
    [InlineData("level=2", "spent=1", false)] // set back by hand
    [InlineData("level=2", "level=8", false)]
    [InlineData("level=9", "level=8 required=1", false)]
    [InlineData("level=9", "level=8 newer=1", false)]
    public void The_game_that_is_further_counts_and_at_the_same_level_the_servers(string here, string there, bool keeps)
    {
        string[] steps = here.Split(';');
        Change(steps[0]);
        m_engine.BuildFlushRequest(force: true);
        if (steps.Length > 1) Change(steps[1]);
        var held = Values();

        var theirs = new PlayerSave(s_stamp.AddDays(1), 1, new(m_engine.Save.Data));
        foreach (var (key, value) in Parse(there)) theirs.Data[UnlessMark(key)] = value;
        theirs.Data.Remove("mark");
        theirs.UpdateRequired = there.Contains("required");
        var expected = keeps ? held : theirs.Data.ToDictionary(pair => pair.Key, pair => pair.Value?.ToString());
        var result = m_engine.OnFlushAnswer(there.Contains("newer") ? 4 : 3, theirs.Timestamp, theirs);
        Assert.Equal(keeps ? PlayerSaveFlushResult.Acknowledged : PlayerSaveFlushResult.Reset, result);
        Assert.Equal(expected, Values());
        Assert.Equal((keeps, null), (m_engine.LastRemoteAdoptedAsBase, m_engine.Sent));

        static string UnlessMark(string key) => key is "required" or "newer" ? "mark" : key;
    }

    [Fact]
    public void A_journal_that_was_stored_as_sent_too_counts_once()
    {
        static PlayerSaveUpdate Update() => new() { UpdateId = "same", Data = { ["a"] = "1" } };
        Assert.False(new PlayerSaveEngine(null, Update(), Update()).HasJournal);
    }

    static IEnumerable<(string Key, string Value)> Parse(string values) =>
        values.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(pair => pair.Split('=')).Select(pair => (pair[0], pair[1]));

    void Change(string values)
    {
        foreach (var (key, value) in Parse(values)) m_engine.Set(PlayerSaveEngine.UnmapKey(key), value);
    }

    Dictionary<string, string?> Values()
    {
        List<string> keys = [];
        m_engine.GetKeys(keys);
        return keys.ToDictionary(PlayerSaveEngine.MapKey, Load<string>);
    }

    T? Load<T>(string key) => m_engine.TryLoad(key, out T? value) ? value : throw new KeyNotFoundException(key);
}
