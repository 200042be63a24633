using System.Globalization;
using Engine.Loop;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Compares the clocks of two devices by way of the server's. Each update says what both its writer's clock and the server's showed,
/// so a device whose own clock shows something else can move the times of the save that it takes over.
/// </summary>
static class SaveClock
{
    /// <summary>
    /// In the cloud save: both clocks, in Unix milliseconds. Its prefix says that it changes without anybody playing; else each update
    /// would count as another device's progress.
    /// </summary>
    public const string WriterKey = "mon_writer_clock";

    /// <summary>What this device showed at the server's last answer. It moves along when the device's clock is corrected.</summary>
    [SavedTime] const string DeviceKey = "server_answer_device_ms";

    const string ServerKey = "server_answer_ms";

    /// <summary>Smaller differences may be the time that an answer took.</summary>
    static readonly TimeSpan s_tolerance = TimeSpan.FromMinutes(1);

    /// <summary>
    /// An answer of this run was compared. A reading from before a boot doesn't move along when a changed clock is followed.
    /// </summary>
    static bool s_isFresh;

    static SaveClock() => FreshStart.Add(static () => s_isFresh = false);

    static long NowMs => TimeUtility.UnixMilliseconds;

    /// <summary>How far this device's clock is ahead of the server's. Null before the first answer.</summary>
    static long? AheadMs => Config.Get(ServerKey, 0L) is > 0 and var server ? Config.Get(DeviceKey, 0L) - server : null;

    /// <summary>Null if the server's time isn't known.</summary>
    public static string? Reading => AheadMs is { } aheadMs ? $"{NowMs} {NowMs - aheadMs}" : null;

    /// <summary>Learns from an answer of the server what its clock shows.</summary>
    public static void Learn(DateTime serverTime)
    {
        long serverMs = ToMs(serverTime);
        if (s_isFresh && AheadMs is { } aheadMs && Math.Abs(NowMs - serverMs - aheadMs) < s_tolerance.TotalMilliseconds / 2) return;
        Config.Set(DeviceKey, NowMs);
        Config.Set(ServerKey, serverMs);
        s_isFresh = true;
    }

    /// <summary>By how much the times of a save have to be moved to mean the same on this device. 0 if nobody knows.</summary>
    /// <param name="reading">What the save says of its writer's clock.</param>
    public static long OffsetTo(string? reading)
    {
        if (AheadMs is not { } aheadMs || reading?.Split(' ') is not [var writer, var server]) return 0;
        if (!TryParse(writer, out long writerMs) || !TryParse(server, out long serverMs)) return 0;
        long byMs = aheadMs - (writerMs - serverMs);
        return Math.Abs(byMs) < s_tolerance.TotalMilliseconds ? 0 : byMs;
    }

    static long ToMs(DateTime utc) => (utc.Ticks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond;

    static bool TryParse(string text, out long ms) => long.TryParse(text, CultureInfo.InvariantCulture, out ms);
}
