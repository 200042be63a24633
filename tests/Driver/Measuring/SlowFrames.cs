using System.Diagnostics;
using System.Runtime;
using Core.UI;
using Engine.Drawing;
using Engine.Loop;

namespace Driver;

/// <summary>Finds the frames that hold the game up. Their times depend on the machine's load: compare several runs.</summary>
static class SlowFrames
{
    static readonly List<double> s_times = [];
    static FrameStart s_start;

    [Command("watch frames MILLISECONDS", "from here on, tells of each frame that works longer than that, but behind a full cover")]
    static void Watch(Session session, float milliseconds)
    {
        s_times.Clear();
        FrameLoop.Add(FrameStep.PostedWork, int.MinValue, static () => s_start = FrameStart.Now());
        FrameLoop.Add(FrameStep.Drawing, int.MinValue, static () => s_start.BeforeDrawing = s_start.Milliseconds);
        FrameLoop.Add(FrameStep.FrameEnd, int.MaxValue, () => End(milliseconds));
    }

    [Topic("slowFrames", "since \"watch frames\": how many took over 33 and 50 ms, and what 99 and 99.9 % stay below",
        OnRequest = true)]
    static object Figures()
    {
        if (s_times.Count == 0) throw new ScriptException("\"watch frames\" has to come first.");
        double[] sorted = [.. s_times.Order()];
        return new
        {
            Frames = sorted.Length,
            Over33 = sorted.Count(static time => time > 33),
            Over50 = sorted.Count(static time => time > 50),
            Of99 = Math.Round(sorted[(int)(sorted.Length * 0.99)], 1),
            Of999 = Math.Round(sorted[(int)(sorted.Length * 0.999)], 1),
        };
    }

    static void End(float limit)
    {
        if (LoadingScreen.CoversAll) return;
        double time = s_start.Milliseconds;
        s_times.Add(time);
        if (time <= limit) return;
        Console.WriteLine($"{Time.SinceStart:0.00} s: {s_start.Describe()}; {string.Join(' ', ScreenTopics.Screens())}");
    }

    /// <summary>What had been counted when the frame began.</summary>
    struct FrameStart
    {
        long m_time, m_methods;
        int m_waits;
        TimeSpan m_collecting;

        /// <summary>0 in a frame that isn't drawn.</summary>
        public double BeforeDrawing { get; set; }

        public readonly double Milliseconds => Stopwatch.GetElapsedTime(m_time).TotalMilliseconds;

        public static FrameStart Now() => new()
        {
            m_time = Stopwatch.GetTimestamp(),
            m_methods = JitInfo.GetCompiledMethodCount(currentThread: true),
            m_waits = TextureBudget.Waits,
            m_collecting = GC.GetTotalPauseDuration(),
        };

        public readonly string Describe()
        {
            double time = Milliseconds, drawing = BeforeDrawing > 0 ? time - BeforeDrawing : 0;
            double collecting = (GC.GetTotalPauseDuration() - m_collecting).TotalMilliseconds;
            long methods = JitInfo.GetCompiledMethodCount(currentThread: true) - m_methods;
            return $"{time:0} ms, {drawing:0} of them drawing, {collecting:0} collecting; {methods} methods compiled, "
                + $"{TextureBudget.Waits - m_waits} pictures waited for";
        }
    }
}
