using System.Diagnostics;

namespace Bench;

/// <summary>How long each of many runs took, and how much the calling thread allocated in it.</summary>
sealed class Samples
{
    readonly double[] m_milliseconds;
    readonly long[] m_bytes;

    Samples(double[] milliseconds, long[] bytes)
    {
        (m_milliseconds, m_bytes) = (milliseconds, bytes);
        Array.Sort(m_milliseconds);
        Array.Sort(m_bytes);
    }

    public double MedianMs => m_milliseconds[m_milliseconds.Length / 2];

    /// <summary>The 99th percentile.</summary>
    public double SlowMs => m_milliseconds[m_milliseconds.Length * 99 / 100];

    public long MedianBytes => m_bytes[m_bytes.Length / 2];

    /// <inheritdoc cref="SlowMs"/>
    public long MostBytes => m_bytes[m_bytes.Length * 99 / 100];

    /// <param name="count">At most so many runs.</param>
    /// <param name="run">What is measured.</param>
    /// <param name="prepare">Runs before each, unmeasured. The last run was the one before it returns false.</param>
    public static Samples Take(int count, Action run, Func<bool>? prepare = null)
    {
        var (milliseconds, bytes) = (new double[count], new long[count]);
        int taken = 0;
        for (; taken < count && prepare?.Invoke() != false; taken++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            run();
            milliseconds[taken] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            bytes[taken] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        return new Samples(milliseconds[..taken], bytes[..taken]);
    }

    public void Print(string what)
    {
        Console.WriteLine($"{what}, ms: {MedianMs:0.000} (median), {SlowMs:0.000} (99th percentile)");
        Console.WriteLine($"{what}, bytes allocated: {MedianBytes} (median), {MostBytes} (99th percentile)");
    }
}
