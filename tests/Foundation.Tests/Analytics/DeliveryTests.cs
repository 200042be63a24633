using System.Text.Json.Nodes;

namespace Foundation.Tests;

public sealed class DeliveryTests : AnalyticsTest
{
    readonly Collector m_collector = new();

    string CacheFolder => PathOf("Analytics/CacheV2");

    public override void Dispose()
    {
        m_collector.Dispose();
        base.Dispose();
    }

    [Fact]
    public void Events_travel_in_full_batches_oldest_first_and_leave_no_files()
    {
        StartManager(m_collector.Address, secret: "shared");
        Send(1, 25);
        Assert.Equal(25, CachedEvents().Length);
        RunUntil(() => Taken().Length == 25 && CachedEvents().Length == 0);

        Assert.Equal([10, 10, 5], m_collector.Batches.OrderBy(batch => batch[0]).Select(batch => batch.Length));
        Assert.All(m_collector.Batches, batch => Assert.Equal(Enumerable.Range(batch[0], batch.Length), batch));
        Assert.Equal("shared", m_collector.Headers[0]["X-Shared-Secret"]);
        Assert.Equal("_null_", m_collector.Headers[0]["Firebase-Key"]);
    }

    [Fact]
    public void A_batch_groups_events_by_name_and_each_has_its_tag()
    {
        StartManager(m_collector.Address);
        foreach (var (number, name) in new[] { (1, "a"), (2, "b"), (3, "a") })
            TalvenAnalytics.SendEvent(new NumberEvent(number, name));
        RunUntil(() => Taken().Length == 3);

        var body = Assert.Single(m_collector.Bodies);
        Assert.Equal(["a", "b"], body.Select(pair => pair.Key));
        Assert.Equal([1, 3], body["a"]!.AsArray().Select(evt => (int)evt!["parameters"]!["number"]!));
        var evt = body["b"]![0]!;
        string message = $"{{\"session_id\":\"{evt["session_id"]}\",\"device_id\":\"{evt["talven_id"]}\","
            + $"\"event_name\":\"b\",\"event_id\":\"{evt["event_id"]}\",\"timestamp\":{evt["event_time"]}}}";
        Assert.Equal(HashManager.CreateHashV2(message, (string)evt["event_id"]!, seed: 0), (string?)evt["hash"]);
        Assert.Equal("2", (string?)evt["hash_version"]);
    }

    [Fact]
    public void A_few_events_wait_for_half_a_second_of_quiet()
    {
        StartManager(m_collector.Address);
        for (int number = 1; number <= 9; number++)
        {
            Send(number, 1);
            RunFrames(20);
        }

        Thread.Sleep(20);
        Assert.Empty(m_collector.Read(c => c.Batches.ToArray()));
        RunUntil(() => Taken().Length == 9);
        Assert.Single(m_collector.Batches);
    }

    [Fact]
    public void The_other_kind_of_phone_sends_at_its_own_pace()
    {
        ApplicationUtility.IsIOS = true;
        var manager = StartManager(m_collector.Address);
        Send(1, 3);
        manager.Flush();
        Assert.Empty(m_collector.Read(c => c.Batches.ToArray()));
        RunUntil(() => Taken().Length == 3 && CachedEvents().Length == 0);
        Assert.Equal("iOS", (string?)Assert.Single(m_collector.Bodies).First().Value![0]!["platform"]);
    }

    [Fact]
    public void A_flaky_line_loses_and_doubles_nothing()
    {
        int answers = 0;
        // In turn: unavailable, unauthorised, rate-limited, accepted without a response, and success.
        m_collector.Answer = _ => (answers++ % 5) switch { 0 => 503, 1 => 401, 2 => 429, 3 => Collector.NoAnswer, _ => 200 };
        StartManager(m_collector.Address);
        Send(1, 60);
        RunUntil(() => CachedEvents().Length == 0);

        Assert.Equal(Enumerable.Range(1, 60), Taken().Order());
        Assert.NotEmpty(TakeProblems());
    }

    [Fact]
    public void Failures_wait_longer_and_longer()
    {
        m_collector.Answer = _ => 503;
        var dispatcher = (HttpEventDispatcherV2)StartManager(m_collector.Address).Dispatcher!;
        Send(1, 1);
        var times = new List<double>();
        for (int count = 1; count <= 6; count++)
        {
            FrameSeconds = 0.1;
            RunUntil(() => dispatcher.ActiveRequests > 0);
            times.Add(Engine.Loop.Time.SinceStart);

            // The clock is stopped while the response is in flight, however busy the machine is.
            FrameSeconds = 0;
            RunUntil(() => dispatcher.ActiveRequests == 0);
        }

        double[] waits = [2, 4, 8, 15, 15];
        Assert.All(times.Zip(times.Skip(1), waits),
            each => Assert.InRange(each.Second - each.First, each.Third - 0.01, each.Third + 0.11));
        Assert.Contains("HTTP 503", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void An_answer_in_an_unknown_character_set_is_one()
    {
        m_collector.ContentType = "text/plain; charset=klingon";
        m_collector.AnswerText = "OK";
        StartManager(m_collector.Address);
        Send(1, 1);
        RunUntil(() => CachedEvents().Length == 0);
        Assert.Single(m_collector.Batches);
    }

    [Fact]
    public void What_was_not_sent_goes_out_after_the_next_start_before_anything_newer()
    {
        StartManager(m_collector.Address);
        Send(1, 12);
        StartAgain();

        Engine.Loop.Time.Provider = Clock;
        Clock.Advance(TimeSpan.FromSeconds(1));
        StartManager(m_collector.Address);
        Send(13, 10);
        AnalyticsManager.Instance.OnFocus(true);
        RunUntil(() => CachedEvents().Length == 0);

        Assert.Equal([1, 11, 21], m_collector.Batches.Select(batch => batch[0]).Order());
        Assert.Equal(Enumerable.Range(1, 22), Taken().Order());
        Assert.Equal(0, m_collector.Repeated);
    }

    [Fact]
    public void Damaged_and_foreign_files_are_cleared_away_and_old_ones_sent()
    {
        Directory.CreateDirectory(CacheFolder);
        File.WriteAllText(Path.Combine(CacheFolder, "empty_1.txt"), "");
        File.WriteAllText(Path.Combine(CacheFolder, "cut_1.txt"), """{"EventId":"aa_1","Eve""");
        File.WriteAllText(Path.Combine(CacheFolder, "other_1.txt"), Record("../../default", "x1", timestamp: 0, number: 5));
        File.WriteAllText(Path.Combine(CacheFolder, "old_x2.txt"), Record("old", "x2", timestamp: 1, number: 6));
        long now = Clock.GetUtcNow().ToUnixTimeMilliseconds();
        File.WriteAllText(Path.Combine(CacheFolder, "good_x3.txt"), Record("good", "x3", now, number: 7));
        StartManager(m_collector.Address);
        RunUntil(() => CachedEvents().Length == 0);

        Assert.Equal([6, 7], Taken());
        Assert.Equal(3, TakeProblems().Length);

        static string Record(string name, string id, long timestamp, int number) => new JsonObject
        {
            ["EventId"] = id,
            ["EventName"] = name,
            ["TimestampStr"] = timestamp.ToString(),
            ["m_contentStr"] = $$$"""{"event_id":"{{{id}}}","parameters":{"number":{{{number}}}}}""",
        }.ToJsonString();
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("http://collector.example.com/", true)]
    [InlineData("ftp://127.0.0.1/", true)]
    public void Without_a_safe_address_nothing_is_written_or_sent(string address, bool isReported)
    {
        StartManager(address);
        Send(1, 10);
        RunFrames(60);
        Assert.False(Directory.Exists(PathOf("Analytics")));
        Assert.Equal(isReported ? 1 : 0, TakeProblems().Length);
    }

    static void Send(int first, int count)
    {
        for (int number = first; number < first + count; number++) TalvenAnalytics.SendEvent(new NumberEvent(number));
    }

    int[] Taken() => m_collector.Read(c => c.Taken.ToArray());

    string[] CachedEvents() => Directory.GetFiles(CacheFolder, "*.txt");
}
