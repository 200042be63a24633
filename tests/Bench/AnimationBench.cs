/*
 * Times the frame loop while it runs many copies of one animated object, and prints microseconds
 * per copy and bytes allocated per frame. Run writes its own small assets to a temporary folder,
 * registers that folder as content, then passes two templates by name to the same Measure. Both
 * runs share the one frame loop, so each must clear away its copies before the next starts.
 */
using System.Diagnostics;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;

namespace Bench;

/// <summary>100 animated interface elements, and as many jointed figures.</summary>
static class AnimationBench
{
    const int Count = 100;
    const int Frames = 1000;

    /// <summary>
    /// Tracks without a target act on the animated object itself; the others need a child called
    /// Icon, which the Tile template in Run supplies.
    /// </summary>
    const string Clip = """
        <AnimationClip loops="true"><Tracks>
          <Track field="scale" curve="0 1, 0.2 1.2, 0.5 0.9, 1 1"/>
          <Track field="rotation.z" curve="0 0, 0.5 10, 1 0"/>
          <Track target="Icon" field="Image.color.a" curve="0 1, 0.5 0, 1 1"/>
          <Track target="Icon" field="Rect.anchoredPosition.y" curve="0 0, 0.5 10, 1 0"/>
          <Track target="Icon" field="active" curve="1"/>
        </Tracks></AnimationClip>
        """;

    public static void Run()
    {
        MainThread.Claim();
        // Keeps drawing out of the measured frames.
        FrameLoop.IsDrawing = false;
        DrawingModule.Connect();
        string folder = Directory.CreateTempSubdirectory("bench-").FullName;
        File.WriteAllText(Path.Combine(folder, "Clip.xml"), Clip);
        File.WriteAllText(Path.Combine(folder, "Controller.xml"),
            """<AnimatorController><States><State name="Idle" clip="Clip"/></States></AnimatorController>""");
        File.WriteAllText(Path.Combine(folder, "Tile.xml"),
            """<Object><Rect/><Animator controller="Controller"/><Object name="Icon"><Rect/><Image/></Object></Object>""");
        File.WriteAllText(Path.Combine(folder, "Figure.xml"),
            """<Object><SkeletonPlayer skeleton="characters/Champion" animation="idle"/></Object>""");
        ContentFiles.AddFolder(folder);
        ContentModule.Connect();
        Measure("animator", "Tile");
        Measure("figure", "Figure");
        Directory.Delete(folder, true);
    }

    static void Measure(string what, string template)
    {
        var original = Assets.Load<SceneObject>(template);
        var canvas = new SceneObject("Canvas").Add<Canvas>().Owner;
        // One copy runs a frame first, so that one-time costs such as JIT compilation stay out of
        // the timing below.
        original.Clone(canvas);
        FrameLoop.RunFrame(1 / 60.0);

        for (int i = 0; i < Count; i++) original.Clone(canvas);
        // Starts after the cloning, so only the copies' first frame counts.
        long start = Stopwatch.GetTimestamp();
        FrameLoop.RunFrame(1 / 60.0);
        Console.WriteLine($"first frame of one {what}, us: {Stopwatch.GetElapsedTime(start).TotalMicroseconds / Count:0.0}");

        for (int i = 0; i < 200; i++) FrameLoop.RunFrame(1 / 60.0);
        // Counts this thread's allocations only.
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        start = Stopwatch.GetTimestamp();
        for (int i = 0; i < Frames; i++) FrameLoop.RunFrame(1 / 60.0);
        // 1000 frames in 500 ms, for example, give 500,000 / 1000 / 100 = 5.00 us.
        Console.WriteLine(
            $"one frame of one {what}, us: {Stopwatch.GetElapsedTime(start).TotalMicroseconds / Frames / Count:0.00}");
        Console.WriteLine($"bytes allocated a frame: {(GC.GetAllocatedBytesForCurrentThread() - bytes) / (double)Frames:0.0}");
        // Otherwise these copies would still run during the next measurement.
        canvas.DestroyNow();
    }
}
