using System.Diagnostics;
using Core.Gameplay;
using Driver;
using Foundation.Promises.Extensions;

namespace Bench;

/// <summary>Plays the level with the most toys in one stage, without drawing it.</summary>
static class LevelBench
{
    const int QuietFrames = 600, LoadFrames = 5;
    const double PlaySeconds = 60;

    public static void Run()
    {
        QuietGame.Start();
        int level = HeaviestLevel.Find();
        Load(level);
        Console.WriteLine($"level {level}, {LevelController.Instance!.LevelObstaclesLeft} toys");
        Play(); // warms up the JIT
        Console.WriteLine($"loading, ms: {Load(level):0}");

        Print("quiet frame", Measure(QuietFrames, static () => false));
        Print("frame of play", Play());
    }

    /// <summary>The time of the frames in which the old level is destroyed and the new one is built and started.</summary>
    static double Load(int level)
    {
        long start = Stopwatch.GetTimestamp();
        LevelController.Instance!.LoadLevelAsync(level).Forget();
        QuietGame.RunFrames(LoadFrames);
        double milliseconds = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        QuietGame.RunSeconds(4);
        return milliseconds;
    }

    static List<(double Ms, long Bytes)> Play()
    {
        var player = new LevelPlayer();
        LevelController.Instance!.MovesRemaining = 100;
        return Measure((int)(PlaySeconds / QuietGame.FrameSeconds), () =>
        {
            player.Play();
            return LevelPlayer.IsOver;
        });
    }

    static List<(double Ms, long Bytes)> Measure(int frames, Func<bool> isOver)
    {
        var measured = new List<(double, long)>(frames);
        while (measured.Count < frames && !isOver())
        {
            long start = Stopwatch.GetTimestamp(), bytes = GC.GetAllocatedBytesForCurrentThread();
            QuietGame.RunFrames(1);
            measured.Add((Stopwatch.GetElapsedTime(start).TotalMilliseconds, GC.GetAllocatedBytesForCurrentThread() - bytes));
        }

        return measured;
    }

    static void Print(string what, List<(double Ms, long Bytes)> frames)
    {
        double[] times = [.. frames.Select(static frame => frame.Ms).Order()];
        long[] bytes = [.. frames.Select(static frame => frame.Bytes).Order()];
        int middle = frames.Count / 2, slow = frames.Count * 99 / 100;
        Console.WriteLine($"{what}, ms: {times[middle]:0.00} (median), {times[slow]:0.00} (99th percentile)");
        Console.WriteLine($"{what}, bytes allocated: {bytes[middle]} (median), {bytes[slow]} (99th percentile)");
    }
}
