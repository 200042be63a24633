using System.Globalization;
using System.Numerics;
using Engine.Loop;
using Engine.Objects;
using Foundation;
using Foundation.Tweening;

namespace Bench;

/// <summary>5,000 running tweens, compared with a plain loop that computes the same values.</summary>
static class TweensBench
{
    const int Count = 5000;

    /// <summary>The tween manager limits how many tweens can be added in one frame.</summary>
    const int PerFrame = 500;

    public static void Run()
    {
        MainThread.Claim();
        FrameLoop.IsDrawing = false;
        Measure("bare loop", MakeBareLoop());
        Measure("empty frame", RunFrame);

        var sum = new float[1];
        MeasureTweens("adding up a number", _ => TweenUtility.AnimateValue(Vector4.Zero, Vector4.One, 1, JTEase.OutBack,
            new ContextParams(sum), static (in c, in _, _, current) => ((float[])c.Context1!)[0] += current.X));
        MeasureTweens("scaling an object", static o => o.JTScale(new Vector3(2), 1, JTEase.OutBack));
        MeasureTweens("moving an object", static o => o.JTMove(Vector3.One, 1, JTEase.OutBack));
    }

    static Action MakeBareLoop()
    {
        var ease = Enumerable.Range(0, 256).Select(static i => JTNativeEaseFunctions.Evaluate(JTEase.OutBack, i / 255f)).ToArray();
        var times = new float[Count];
        var values = new Vector4[Count];
        return () =>
        {
            for (int i = 0; i < times.Length; i++)
            {
                times[i] = times[i] > 1 ? 0 : times[i] + 1 / 60f;
                float place = MathF.Min(times[i], 1) * 254.99f;
                values[i] = Vector4.Lerp(
                    Vector4.Zero, Vector4.One, float.Lerp(ease[(int)place], ease[(int)place + 1], place - (int)place));
            }
        };
    }

    static void MeasureTweens(string what, Func<SceneObject, TweenHandle> start)
    {
        for (int i = 0; i < Count; i++)
        {
            start(new SceneObject("Toy")).SetLoops(TweenLoopType.Yoyo, -1);
            if (i % PerFrame == 0) RunFrame();
        }

        Measure($"{Count} tweens {what}", RunFrame);
        FreshStart.Run();
    }

    static void RunFrame() => FrameLoop.RunFrame(1 / 60.0);

    static void Measure(string what, Action run)
    {
        const int Runs = 2000;
        for (int i = 0; i < Runs; i++)
        {
            run();
            if (i % 200 == 0) Thread.Sleep(50); // tiered compilation runs only between calls
        }

        // The runtime allocates now and then by itself, so take the minimum: the frames' own allocations show in every round.
        const int Rounds = 5;
        long fewest = long.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            long bytes = GC.GetTotalAllocatedBytes(precise: true);
            for (int i = 0; i < Runs; i++) run();
            fewest = Math.Min(fewest, GC.GetTotalAllocatedBytes(precise: true) - bytes);
        }

        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{what}: {Samples.Take(Runs, run).MedianMs:0.000} ms, {fewest / (double)Runs:0.#} bytes"));
    }
}
