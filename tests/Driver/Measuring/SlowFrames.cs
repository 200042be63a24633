using System.Runtime;
using Core.UI;
using Engine.Drawing;
using Engine.Loop;

namespace Driver;

/// <summary>Finds the frames that hold the game up. The times depend on the machine's load: compare several runs.</summary>
static class SlowFrames
{
    static readonly List<double> s_frames = [];
    static (long Time, double Drawing, long Pictures, int Methods, TimeSpan Collecting, int Waits) s_start;

    [Command("watch frames MILLISECONDS", "from here on, names each frame that works longer than that, but behind a full cover")]
    static void Watch(Session session, float milliseconds)
    {
        s_frames.Clear();
        FrameLoop.Add(FrameStep.PostedWork, int.MinValue, Begin);
        FrameLoop.Add(FrameStep.Drawing, int.MinValue, static () => s_start.Drawing = Elapsed());
        FrameLoop.Add(FrameStep.FrameEnd, int.MaxValue, () => End(milliseconds));
    }

    [Topic("slowFrames", "since \"watch frames\": how many took over 33 and 50 ms, and what 99 and 99.9 % stay below",
        OnRequest = true)]
    static object Figures()
    {
        double[] sorted = [.. s_frames.Order()];
        return new
        {
            Frames = sorted.Length,
            Over33 = sorted.Count(time => time > 33),
            Over50 = sorted.Count(time => time > 50),
            Of99 = Math.Round(sorted[(int)(sorted.Length * 0.99)], 1),
            Of999 = Math.Round(sorted[(int)(sorted.Length * 0.999)], 1),
        };
    }

    [System.Runtime.InteropServices.DllImport("libc")]
    static extern int clock_gettime(int clock, out Spec time);

    struct Spec { public long Seconds, Nanoseconds; }

    static long Now()
    {
        clock_gettime(3, out var t);
        return t.Seconds * 1_000_000_000 + t.Nanoseconds;
    }

    static double Elapsed() => (Now() - s_start.Time) / 1e6;

    static void Begin() => s_start = (
        Now(), 0, TextureBudget.LoadedBytes, (int)JitInfo.GetCompiledMethodCount(currentThread: true),
        GC.GetTotalPauseDuration(), TextureBudget.Waits);

    static void End(float limit)
    {
        double time = Elapsed();
        if (LoadingScreen.CoversAll) return;
        s_frames.Add(time);
        if (time < limit && TextureBudget.Waits == s_start.Waits) return;
        double drawing = s_start.Drawing > 0 ? time - s_start.Drawing : 0;
        double collecting = (GC.GetTotalPauseDuration() - s_start.Collecting).TotalMilliseconds;
        Console.WriteLine(
            $"{Time.SinceStart:0.00} s: {time:0} ms, of which drawing {drawing:0}, collecting {collecting:0}; "
            + $"{JitInfo.GetCompiledMethodCount(currentThread: true) - s_start.Methods} methods compiled, "
            + $"{(TextureBudget.LoadedBytes - s_start.Pictures) >> 20} MB of pictures, {TextureBudget.Waits - s_start.Waits} waits; {string.Join(' ', ScreenTopics.Screens())}");
    }
}
