using System.Text.Json.Nodes;
using Engine.Loop;

namespace Foundation.Tests;

public sealed class AppPerformanceTests : AnalyticsTest
{
    [Fact]
    public void A_long_enough_stay_is_reported_and_the_next_only_after_a_while()
    {
        var events = StartAnalytics();
        AppPerformanceMonitor.StartMonitoring("menu");
        RunFrames(300);
        AppPerformanceMonitor.StartMonitoring("level");
        AppPerformanceMonitor.StartMonitoring("level");
        RunFrames(700);
        AppPerformanceMonitor.PauseMonitoring();
        Assert.Equal(["app_performance"], events.Select(evt => evt.event_name));

        AppPerformanceMonitor.ResumeMonitoring();
        RunFrames(700);
        AppPerformanceMonitor.StartMonitoring("menu");
        RunFrames(1000);
        AppPerformanceMonitor.EndMonitoring("menu");
        Assert.Equal(2, events.Count);

        AppPerformanceMonitor.EndMonitoring("menu");
        Assert.Contains("invalid context", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void A_slow_machine_is_reported_by_its_pictures_and_not_by_the_frames_that_catch_up_between_them()
    {
        var events = StartAnalytics();
        AppPerformanceMonitor.StartMonitoring("level");
        for (int i = 0; i < 700; i++)
        {
            (FrameLoop.IsDrawing, FrameSeconds) = (false, 0.001);
            RunFrames(3);
            (FrameLoop.IsDrawing, FrameSeconds) = (true, 0.097);
            RunFrames(1);
        }

        string? report = null;
        TalvenAnalytics.AddOnBeforeSendEventListener("report", evt => report = Write(evt));
        AppPerformanceMonitor.EndMonitoring("level");
        Assert.Single(events);
        Assert.Equal(10, (int)JsonNode.Parse(report!)!["parameters"]!["fps_max"]!);
    }

    [Fact]
    public void The_report_says_how_the_frame_rate_spread()
    {
        ushort[] samples = [.. Enumerable.Range(0, 101).Select(i => (ushort)(100 - i))];
        var written = JsonNode.Parse(Write(new AppPerformanceAnalyticsEvent("level", samples)))!["parameters"]!;
        (string, double)[] expected =
        [
            ("sample_count", 101), ("fps_min", 0), ("fps_max", 100), ("fps_98p", 98), ("fps_50p", 50), ("fps_02p", 2),
            ("fps_avg", 50), ("fps_std", Math.Sqrt(850)), ("fps_below_30_pct", 3000 / 101.0), ("fps_below_45_pct", 4500 / 101.0),
        ];
        Assert.All(expected, value => Assert.Equal(value.Item2, (double)written[value.Item1]!, 3));
    }
}
