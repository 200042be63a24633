using System.Diagnostics;
using Engine.Drawing;
using Engine.Loop;
using Engine.Objects;
using Foundation;

namespace Bench;

/// <summary>Effects from a pool that go back by themselves, beside the same effects made and destroyed each time.</summary>
static class PoolsBench
{
    const int Frames = 1000;
    const int EffectsAFrame = 5;
    const float Seconds = 0.5f;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        var template = SceneObject.CreateTemplate("Effect").Add<PoolObject>();
        template.AutoReturnAfterMs = (int)(Seconds * 1000);
        for (int i = 0; i < 3; i++) new SceneObject("Sparkle", template.Owner).Add<SpriteRenderer>();

        Measure("pooled", () => PrefabPool.Rent(template));
        Measure("made anew", () => template.Owner.Clone().Destroy(Seconds));
    }

    static void Measure(string name, Action play)
    {
        RunFrames(play);
        long bytes = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
        RunFrames(play);
        double microseconds = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
        bytes = GC.GetAllocatedBytesForCurrentThread() - bytes;
        Console.WriteLine($"{name}: {microseconds / (Frames * EffectsAFrame):0.0} us, {bytes / (double)(Frames * EffectsAFrame):0.0} bytes an effect");
    }

    static void RunFrames(Action play)
    {
        for (int frame = 0; frame < Frames; frame++)
        {
            for (int i = 0; i < EffectsAFrame; i++) play();
            FrameLoop.RunFrame(1 / 60.0);
        }
    }
}
