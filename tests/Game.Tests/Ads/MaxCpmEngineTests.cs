using DorvoBrumo.Ads;
using Foundation.Tests;

namespace Game.Tests.Ads;

public sealed class MaxCpmEngineTests : StorageTest
{
    const AdKind Kind = AdKind.Interstitial;

    readonly FakeAdSdk m_sdk = new();
    readonly PriorityQueue<Action, double> m_timers = new();
    MaxCpmEngine m_engine = null!;
    double m_now;

    [Fact]
    public void Slots_fill_one_at_a_time_and_the_dearest_ad_is_shown()
    {
        Start("['a', 'b', 'c']", "slot === 0 ? -1 : 10 * slot - trial");
        Assert.Equal("a", m_sdk.TakeLoads());
        Fill("a", 2);
        m_engine.OnLoadFailed(Kind, "b", AdError.NoFill, null);
        Pass(1);
        Fill("b", 12);
        Fill("c", 11);
        Assert.Equal("b@10 b@9 c@20", m_sdk.TakeLoads());

        Assert.Equal("b", m_engine.TryTake(Kind));
        Assert.Equal("show|0:Rd|1:Sh|2:Rd", m_engine.Describe(Kind));
        var impression = m_engine.TakeImpression("b")!;
        Assert.Equal(
            (9, 1, 3, 1), (impression.FloorEcpm, impression.FloorStep, impression.ReadyCandidates, impression.FloorViolations));
        Assert.Contains("""{"t":0,"slot":1,"step":"no_fill","detail":"next_trial=1"}""", impression.Journey);
        Assert.Null(m_engine.TakeImpression("b"));

        m_sdk.Ready.Remove("b");
        m_engine.OnFinished(Kind, unit: null);
        Assert.Equal("b@10", m_sdk.TakeLoads());
    }

    [Fact]
    public void Failures_back_off_and_asking_meanwhile_adds_no_timers()
    {
        Start("['a', 'b']", "-1", "var ADMON_ECPM_STRICT_ESCALATION = true;");
        foreach (int seconds in new[] { 1, 2, 4, 8, 8 })
        {
            Assert.Equal("a", m_sdk.TakeLoads());
            m_engine.OnLoadFailed(Kind, null, -1, null);
            for (int i = 0; i < 10; i++) Assert.False(m_engine.IsReady(Kind));
            Assert.Equal(1, m_timers.Count);
            Pass(seconds - 0.5);
            Assert.Equal("", m_sdk.TakeLoads());
            Pass(0.5);
        }
    }

    [Fact]
    public void Lost_callbacks_are_made_up_for()
    {
        Start("['a']", "5");
        Pass(21);
        Assert.False(m_engine.IsReady(Kind));
        Assert.Equal("a@5 a@5", m_sdk.TakeLoads());
        m_sdk.Ready.Add("a");
        Assert.True(m_engine.IsReady(Kind));
        Assert.Equal(5, m_engine.BestEcpm(Kind));
        m_sdk.Ready.Clear();
        Assert.Null(m_engine.TryTake(Kind));
        Assert.Equal("a@5", m_sdk.TakeLoads());
    }

    [Theory]
    [InlineData("0", "a@0", "")]
    [InlineData("slot === 0 ? { keepEmpty: true, retrySec: 1000 } : 7.5", "b@7.5", "")]
    [InlineData("10000", "a", "floors_disabled:impossible_value_gte_10000")]
    [InlineData("NaN", "a", "floors_disabled:nan")]
    [InlineData("({ keepEmpty: 1 })", "a", "floors_disabled:object_without_keepEmpty_true")]
    [InlineData("'5'", "a", "floors_disabled:non_numeric")]
    [InlineData("missing()", "a", "floors_disabled:threw")]
    public void A_bad_floor_costs_the_floors_but_not_the_ads(string floor, string loads, string reason)
    {
        Start("['a', 'b']", floor);
        Assert.Equal((loads, reason), (m_sdk.TakeLoads(), m_engine.FallbackReason));
    }

    [Theory]
    [InlineData("[]")]
    [InlineData("['ab-12']")]
    [InlineData("['a', 'a']")]
    [InlineData("'abcdefghi'.split('')")]
    [InlineData("missing()")]
    public void Bad_slots_leave_the_primary_unit(string slots)
    {
        Start(slots, "5");
        Assert.Equal(("primary", "no_usable_script"), (m_sdk.TakeLoads(), m_engine.FallbackReason));
    }

    [Fact]
    public void The_first_interstitial_is_measured_without_a_floor()
    {
        List<double> reported = [];
        Start("['a', 'b']", "5", prepare: engine => engine.MeasureFirstInterstitial((ecpm, _, _) => reported.Add(ecpm)));
        Fill("a", 4);
        Fill("b", 6);
        Assert.Equal("a b@5", m_sdk.TakeLoads());
        Assert.Equal([4], reported);
    }

    /// <summary>The rewarded format has its ad from the start, and stays out of the way.</summary>
    void Start(string slots, string floor, string more = "", Action<MaxCpmEngine>? prepare = null)
    {
        string script = $$"""
            var ADMON_ECPM_CONTRACT = 2, ADMON_ECPM_VARIANT = 'T'; {{more}}
            var intrSlots = () => {{slots}}, rwdSlots = () => ['r'], intrDynFlr = (context, slot, trial) => {{floor}},
              rwdDynFlr = () => -1;
            """;
        var runtime =
            new LaunchScopedJsRuntime("test", null, script, null, "", 2, [], validateAndIdentify: MaxCpmEngine.ValidateScript);
        m_sdk.Ready.Add("r");
        m_engine = new(
            () => runtime, true, null, "primary", "r", m_sdk, () => m_now, (delay, run) => m_timers.Enqueue(run, m_now + delay));
        prepare?.Invoke(m_engine);
        m_engine.Start();
    }

    void Fill(string unit, double ecpm)
    {
        m_sdk.Ready.Add(unit);
        m_engine.OnLoaded(Kind, unit, ecpm / 1000, "exact", "Net");
    }

    void Pass(double seconds)
    {
        m_now += seconds;
        while (m_timers.TryPeek(out _, out double due) && due <= m_now) m_timers.Dequeue()();
    }
}
