namespace Core.UI;

/// <summary>A version counter for an effect: a newer run or a stop cancels the waits of an older run.</summary>
public sealed class EffectRuns
{
    int m_current;

    /// <summary>Ends the current run and gives the number of the next.</summary>
    public int Next() => ++m_current;

    public bool IsCurrent(int run) => run == m_current;

    /// <returns>False if the run has ended meanwhile.</returns>
    public async Promise<bool> WaitAsync(int run, float seconds)
    {
        if (seconds > 0) await Promise.Wait(seconds);
        return IsCurrent(run);
    }

    /// <summary>Waits while the condition holds and the run is current.</summary>
    /// <returns>True if it gave up at the timeout. A timeout of 0 or less doesn't wait at all.</returns>
    public async Promise<bool> OutlastsAsync(int run, Func<bool> condition, float timeout)
    {
        for (float waited = 0; timeout > 0 && IsCurrent(run) && condition(); waited += TimeUtility.ClampedDeltaTime)
        {
            if (waited >= timeout) return true;
            await Promise.NextFrame();
        }

        return false;
    }
}
