using System.Text;
using System.Text.Json;
using Engine.Loop;
using Engine.Objects;

namespace Foundation.Tests;

/// <summary>Base of tests with a running analytics service. Frames move the clock, so that waits cost no time.</summary>
public abstract class AnalyticsTest : StorageTest
{
    protected AnalyticsTest() => Time.Provider = Clock;

    protected double FrameSeconds { get; set; } = 1 / 60.0;

    protected ManualTimeProvider Clock { get; } = new(Repeatable.Noon);

    /// <summary>Starts analytics without a collector, for tests of code that sends events.</summary>
    /// <returns>All events from now on, as they were sent.</returns>
    internal static List<AnalyticsEvent> StartAnalytics()
    {
        var events = new List<AnalyticsEvent>();
        TalvenAnalytics.AddOnBeforeSendEventListener("test", events.Add);
        StartManager("");
        return events;
    }

    internal static AnalyticsManager StartManager(string collector, string secret = "")
    {
        // Not in the constructor: a request that is still pending at the test's end would keep the test runner waiting.
        MainThread.Claim();
        var manager = DataAsset.Create<AnalyticsManager>();
        manager.SetCollector(collector, secret);
        manager.PrepareSingletonInstance();
        manager.OnCreate();
        manager.OnFocus(true);
        return manager;
    }

    protected static string Write(AnalyticsEvent evt)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
        {
            writer.WriteStartObject();
            evt.WriteTo(writer);
            writer.WriteEndObject();
        }

        return Encoding.UTF8.GetString(stream.ToArray());
    }

    protected void RunFrames(int count)
    {
        for (int i = 0; i < count; i++)
        {
            Clock.Advance(TimeSpan.FromSeconds(FrameSeconds));
            FrameLoop.RunFrame(FrameSeconds);
            if (AnalyticsManager.HasInstance) AnalyticsManager.Instance.OnLateUpdate();
        }
    }

    /// <summary>Runs frames until the condition holds, for work on other threads and the network.</summary>
    protected void RunUntil(Func<bool> condition) => Patience.Until(condition, () => RunFrames(1));

    internal sealed class NumberEvent(int number, string name = "test") : AnalyticsEvent
    {
        public int Number { get; } = number;

        public override string event_name => name;

        public override bool LogSent => false;

        public override void WriteTo(Utf8JsonWriter writer)
        {
            AddParameter(new("number", Number));
            base.WriteTo(writer);
        }
    }
}
