/*
 * Adds the difference of two saved readings to the device's clock. TrySynchronizeUntilSuccess
 * fills both after NtpClient.SynchronizeAsync, which itself reads the device's clock, so a new
 * pair normally differs by little more than the time between the two reads. The pair outlives a
 * restart but IsSynchronized doesn't, so an estimate may use a saved offset before this run has
 * synchronized.
 */
using System.Collections;
using Foundation.Asynchronous;

namespace Foundation.Timing;

/// <summary>
/// The time used in reports: the device's clock, corrected by its last measured offset. The offset is saved across restarts.
/// </summary>
public sealed class NtpTime : Service<NtpTime>
{
    const string NetworkTimeKey = "Ntp_LastNetworkTime";
    const string FetchTimeKey = "Ntp_LastNetworkFetchTime";
    const int TimeoutMs = 6000;
    const int RetryMs = 10_000;

    readonly NtpClient m_client = new();
    bool m_isTryingToSynchronize;

    public bool IsSynchronized => m_client.IsSynchronized;

    /// <summary>Unix milliseconds; -1 before the first comparison.</summary>
    public long LastNetworkTime
    {
        get => Config.Get(NetworkTimeKey, -1L);
        private set => Config.Set(NetworkTimeKey, value);
    }

    /// <summary>What the device showed at <see cref="LastNetworkTime"/>.</summary>
    public long LastNetworkFetchTime
    {
        get => Config.Get(FetchTimeKey, -1L);
        private set => Config.Set(FetchTimeKey, value);
    }

    public long GetUtcUnixMs() => GetCurrentNetworkTimeEstimate();

    public long GetCurrentNetworkTimeEstimate()
    {
        var (networkTime, fetchTime) = (LastNetworkTime, LastNetworkFetchTime);
        // Unless both readings are there, the offset is 0. With 5000 and 4800 saved, a clock at
        // 6000 gives 6200.
        bool isKnown = networkTime >= 0 && fetchTime >= 0;
        return TimeUtility.UnixMilliseconds + (isKnown ? networkTime - fetchTime : 0);
    }

    public async Task TrySynchronizeUntilSuccess(int timeout)
    {
        // A second caller returns at once, without waiting for the loop that is already running.
        if (m_isTryingToSynchronize) return;
        m_isTryingToSynchronize = true;
        var quit = AppQuitCancellationToken;
        while (!IsSynchronized && !quit.IsCancellationRequested)
        {
            await m_client.SynchronizeAsync(timeout, quit);
            if (IsSynchronized)
                (LastNetworkTime, LastNetworkFetchTime) = (m_client.LastNetworkTime, TimeUtility.UnixMilliseconds);
            else
            {
                // Quitting ends the delay without an exception, so the loop's condition is checked
                // again and the flag below is cleared.
                await Task.Delay(RetryMs, quit).ConfigureAwait(
                    ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
            }
        }
        m_isTryingToSynchronize = false;
    }

    /// <summary>Compares anew, from the next frame on.</summary>
    public IEnumerator TrySynchronizeCoroutine()
    {
        yield return null;
        if (m_isTryingToSynchronize) yield break;
        // After an earlier success the loop would otherwise end before its first pass. The saved
        // offset stays in use meanwhile.
        m_client.Reset();
        TrySynchronizeUntilSuccess(TimeoutMs).Forget();
    }
}
