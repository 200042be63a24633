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

        Samples.Take(QuietFrames, static () => QuietGame.RunFrames(1)).Print("quiet frame");
        Play().Print("frame of play");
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

    static Samples Play()
    {
        var player = new LevelPlayer();
        LevelController.Instance!.MovesRemaining = 100;
        return Samples.Take((int)(PlaySeconds / QuietGame.FrameSeconds), static () => QuietGame.RunFrames(1), () =>
        {
            player.Play();
            return !LevelPlayer.IsOver;
        });
    }
}
