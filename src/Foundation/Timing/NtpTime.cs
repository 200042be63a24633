namespace Foundation.Timing;

/// <summary>The time of day that reports go by. No time server is asked, so it is the device's own.</summary>
public sealed class NtpTime : Service<NtpTime>
{
    public long GetUtcUnixMs() => TimeUtility.UnixMilliseconds;
}
