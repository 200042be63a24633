namespace Foundation.Timing;

/// <summary>
/// The time of day that reports go by: the device's own, or that of a time server once somebody has had it asked. How far the
/// device is off is kept over restarts.
/// </summary>
public sealed class NtpTime : Service<NtpTime>
{
    const string NetworkTimeKey = "Ntp_LastNetworkTime";
    const string FetchTimeKey = "Ntp_LastNetworkFetchTime";
    const float RetrySeconds = 10;

    readonly NtpClient m_client;
    bool m_isTryingToSynchronize;

    public NtpTime() : this(new NtpClient())
    {
    }

    internal NtpTime(NtpClient client) => m_client = client;

    public bool IsSynchronized => m_client.IsSynchronized;

    public long GetUtcUnixMs() => GetCurrentNetworkTimeEstimate();

    public long GetCurrentNetworkTimeEstimate()
    {
        long networkTime = Config.Get(NetworkTimeKey, -1L);
        long fetchTime = Config.Get(FetchTimeKey, -1L);
        bool isKnown = networkTime >= 0 && fetchTime >= 0;
        return TimeUtility.UnixMilliseconds + (isKnown ? networkTime - fetchTime : 0);
    }

    /// <summary>Asks the time server again and again until it answers. It learns this device's address.</summary>
    public async Promise TrySynchronizeUntilSuccess(int timeoutMilliseconds = 6000)
    {
        if (m_isTryingToSynchronize) return;
        m_isTryingToSynchronize = true;
        var quit = AppQuitCancellationToken;
        while (!IsSynchronized && !quit.IsCancellationRequested)
        {
            await m_client.SynchronizeAsync(timeoutMilliseconds, quit);
            if (IsSynchronized) Remember();
            else await Promise.Wait(RetrySeconds);
        }

        m_isTryingToSynchronize = false;
    }

    void Remember()
    {
        Config.Set(NetworkTimeKey, m_client.LastNetworkTime);
        Config.Set(FetchTimeKey, TimeUtility.UnixMilliseconds);
    }
}
