using Engine.Loop;
using Engine.Objects;
using Foundation;

namespace Bench;

/// <summary>
/// What an analytics event costs the frame that sends it, with and without a collector, and what the rest of the frames pay.
/// </summary>
static class AnalyticsBench
{
    const int Events = 1000;

    public static void Run()
    {
        MainThread.Claim();
        App.DataFolder = Directory.CreateTempSubdirectory("toys-bench-").FullName;
        Measure("", "without a collector");
        // Nothing listens at that address, so every event stays in its file.
        Measure("http://127.0.0.1:9/", "with a collector");
        Directory.Delete(App.DataFolder, recursive: true);
    }

    static void Measure(string collector, string name)
    {
        FreshStart.Run();
        DataAsset.Create<BuildParameters>().PrepareSingletonInstance();
        var manager = DataAsset.Create<AnalyticsManager>();
        manager.SetCollector(collector, "");
        manager.PrepareSingletonInstance();
        manager.OnCreate();
        Measure($"event sent {name}", () => TalvenAnalytics.SendEvent(new SessionPingAnalyticsEvent()));
        Measure($"quiet frame {name}", manager.OnLateUpdate);
    }

    static void Measure(string name, Action action)
    {
        Samples.Take(Events, action);
        var samples = Samples.Take(Events, action);
        Console.WriteLine($"{name}: {samples.MedianMs * 1000:0.00} us, {samples.AverageBytes:0} bytes");
    }
}
