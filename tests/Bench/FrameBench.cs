using System.Diagnostics;
using System.Numerics;
using Engine.Loop;
using Engine.Objects;
using Engine.UI;

namespace Bench;

/// <summary>
/// The logic of a frame in which little happens: 1,000 objects of which a tenth move, and 300 interface elements.
/// </summary>
static class FrameBench
{
    const int Frames = 2000;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        Canvases.Connect();
        for (int i = 0; i < 1000; i++)
        {
            var o = new SceneObject("object");
            if (i % 10 == 0) o.Add<Mover>();
        }

        var canvas = new SceneObject("canvas").Add<Canvas>();
        for (int i = 0; i < 300; i++) new SceneObject("element", canvas.Owner).Add<Image>();
        for (int i = 0; i < 200; i++) FrameLoop.RunFrame(1 / 60.0);

        double[] times = new double[Frames];
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < Frames; i++)
        {
            long start = Stopwatch.GetTimestamp();
            FrameLoop.RunFrame(1 / 60.0);
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Array.Sort(times);
        Console.WriteLine($"quiet frame, ms (median): {times[Frames / 2]:0.000}");
        Console.WriteLine($"quiet frame, ms (99th percentile): {times[Frames * 99 / 100]:0.000}");
        Console.WriteLine($"bytes allocated a frame: {bytes / (double)Frames:0.0}");
    }

    sealed class Mover : Component
    {
        public override void OnUpdate() => Owner.LocalPosition += new Vector3(0.01f, 0, 0);
    }
}
