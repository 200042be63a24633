using Engine.Loop;

namespace Foundation.Tests;

/// <summary>A small program that reports numbers without pause until it is killed. It prints each one that it has sent.</summary>
static class ReportingProgram
{
    public const string Argument = "report-until-killed";

    /// <summary>However late the kill comes, the cache must not overflow: it would drop events on purpose.</summary>
    const int MostEvents = 400;

    public static void Run(string dataFolder, string collector, int first)
    {
        App.DataFolder = dataFolder;
        StorageTest.PrepareServices();
        AnalyticsTest.StartManager(collector);
        for (int number = first; ; number++)
        {
            if (number < first + MostEvents)
            {
                TalvenAnalytics.SendEvent(new AnalyticsTest.NumberEvent(number));
                Console.WriteLine($"sent: {number}");
            }

            FrameLoop.RunFrame(1 / 60.0);
            AnalyticsManager.Instance.OnLateUpdate();
            Thread.Sleep(1);
        }
    }
}
