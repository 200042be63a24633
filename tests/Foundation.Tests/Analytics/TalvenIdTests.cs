namespace Foundation.Tests;

public sealed class TalvenIdTests : AnalyticsTest
{
    readonly List<string> m_reloaded = [];

    [Theory]
    [InlineData("  ")]
    [InlineData("\0\0 what a damaged file holds")]
    public void The_id_is_made_once_and_outlives_the_save(string kept)
    {
        var plugin = NativePlugins.Analytics = new MemoryAnalyticsPlugin();
        plugin.SetTalvenId(kept);
        string id = StartAndGetId();
        Assert.Matches("^TA[0-9a-f-]{36}$", id);

        StartAgain();
        Assert.Equal(id, StartAndGetId());

        GlobalSave.DeleteAll();
        StartAgain();
        NativePlugins.Analytics = plugin;
        Assert.Equal(id, StartAndGetId());
    }

    [Fact]
    public void A_plugin_that_fails_keeps_no_event_back()
    {
        NativePlugins.Analytics = new BrokenPlugin();
        var events = StartAnalytics();
        TalvenAnalytics.SendEvent(new NumberEvent(1));
        Assert.Single(events);
        Assert.Equal(3, TakeProblems().Length);
    }

    [Fact]
    public void Another_account_brings_its_id_or_gets_one_that_the_next_reload_keeps()
    {
        StartAndGetId();
        var manager = AnalyticsManager.Instance;
        string session = CommonAnalyticsValues.SessionId;

        manager.AdoptTalvenIdForSwitch(" TAother ");
        Assert.Equal("TAother", CommonAnalyticsValues.TalvenId);
        Assert.StartsWith("TAother_", CommonAnalyticsValues.SessionId);
        Assert.NotEqual(session, session = CommonAnalyticsValues.SessionId);

        manager.AdoptTalvenIdForSwitch("TAother");
        Assert.Equal(session, CommonAnalyticsValues.SessionId);

        manager.AdoptTalvenIdForSwitch(null);
        string adopted = CommonAnalyticsValues.TalvenId;
        Config.Delete("talven_id");
        manager.ReloadTalvenId();
        Assert.Equal(adopted, CommonAnalyticsValues.TalvenId);
        Config.Delete("talven_id");
        manager.ReloadTalvenId();
        Assert.NotEqual(adopted, CommonAnalyticsValues.TalvenId);
        Assert.Equal(["TAother", "TAother", adopted, adopted, CommonAnalyticsValues.TalvenId], m_reloaded);
    }

    string StartAndGetId()
    {
        StartAnalytics();
        AnalyticsManager.TalvenIdReloaded += m_reloaded.Add;
        return CommonAnalyticsValues.TalvenId;
    }

    sealed class BrokenPlugin : IAnalyticsPlugin
    {
        public string? GetTalvenId() => throw new InvalidOperationException("no");

        public void SetTalvenId(string talvenId) => throw new InvalidOperationException("no");

        public AppSetAnswer GetAppSetId() => throw new InvalidOperationException("no");
    }
}
