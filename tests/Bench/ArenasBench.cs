using Core.Gameplay;
using Desktop.Start;
using Driver;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Foundation.Promises.Extensions;

namespace Bench;

/// <summary>
/// What each arena costs with a level of 150 toys: at rest, while all of them fall, and to draw without a graphics card.
/// </summary>
static class ArenasBench
{
    const int QuietFrames = 300, FallingFrames = 180, Pictures = 40;

    static readonly string[] s_arenas = ["Meadow", "Water", "Desert", "Beach", "Forest"];

    public static void Run()
    {
        WindowBench.AddLevel();
        SDL.SDL3.SDL_SetHint(SDL.SDL3.SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
        QuietGame.Start((540, 960));
        DrawQuality.Current = DrawQuality.Lean;
        LevelCollectionService.Collection = "crowd";
        foreach (string arena in s_arenas) Measure(arena); // warms up the JIT

        var meadow = Measure(s_arenas[0]);
        foreach (string arena in s_arenas)
        {
            var cost = arena == s_arenas[0] ? meadow : Measure(arena);
            Console.WriteLine($"{arena}: quiet frames allocate {cost.QuietBytes} bytes; "
                + $"falling, ms a frame: {cost.FallingMs:0.00} (median), {cost.FallingMs - cost.QuietMs:0.00} more than at rest; "
                + $"processor ms a picture: {cost.PictureMs:0.0}, {meadow.PictureMs / cost.PictureMs:P0} of the meadow's rate");
        }
    }

    static (long QuietBytes, double QuietMs, double FallingMs, double PictureMs) Measure(string arena)
    {
        LevelController.Instance!.LoadLevelAsync(1).Forget();
        QuietGame.RunSeconds(1);
        Arenas.Show(arena);
        QuietGame.RunSeconds(4);
        var quiet = Samples.Take(QuietFrames, static () => QuietGame.RunFrames(1));
        double pictureMs = Draw();
        Arenas.Throw(int.MaxValue);
        var falling = Samples.Take(FallingFrames, static () => QuietGame.RunFrames(1));
        return (quiet.MedianBytes, quiet.MedianMs, falling.MedianMs, pictureMs);
    }

    /// <summary>Measures the CPU time of all cores, which other load on the machine hardly affects.</summary>
    static double Draw()
    {
        FrameLoop.IsDrawing = true;
        QuietGame.RunFrames(3);
        var start = Environment.CpuUsage.TotalTime;
        QuietGame.RunFrames(Pictures);
        FrameLoop.IsDrawing = false;
        return (Environment.CpuUsage.TotalTime - start).TotalMilliseconds / Pictures;
    }
}
